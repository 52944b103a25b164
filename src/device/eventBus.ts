import { onBeforeUnmount, type ComponentInternalInstance, type ComponentPublicInstance } from 'vue'
import type { WeightInfo } from '@/core/pure/scaleProtocol'

/** What the app's parts tell each other without holding one another, each event with its payload. */
export interface BusEvents {
  /** The digits that the built-in scanner of a handheld has read. */
  redCode: [code: string]
  refreshTodoTypes: []
  weightNotify: [reading: WeightInfo]
  weightBreak: []
}

type EventName = keyof BusEvents
type Handler<Name extends EventName> = (...payload: BusEvents[Name]) => unknown

const handlers: { [Name in EventName]: Set<Handler<Name>> } = {
  redCode: new Set(),
  refreshTodoTypes: new Set(),
  weightNotify: new Set(),
  weightBreak: new Set(),
}

/** Handlers run at once, in the order in which they were added. */
export const $qyEventBus = {
  emit<Name extends EventName>(event: Name, ...payload: BusEvents[Name]): void {
    for (const handler of [...handlers[event]]) handler(...payload)
  },
  on<Name extends EventName>(event: Name, handler: Handler<Name>): void {
    handlers[event].add(handler)
  },
  off<Name extends EventName>(event: Name, handler: Handler<Name>): void {
    handlers[event].delete(handler)
  },
  /** Listens until the component is gone; in a setup, that is `getCurrentInstance()`. */
  initEvent<Name extends EventName>(
    component: ComponentInternalInstance | ComponentPublicInstance | null,
    event: Name,
    handler: Handler<Name>,
  ): void {
    $qyEventBus.on(event, handler)
    const instance = component && '$' in component ? component.$ : component
    onBeforeUnmount(() => $qyEventBus.off(event, handler), instance)
  },
}
