import { onBeforeUnmount, type ComponentInternalInstance, type ComponentPublicInstance } from 'vue'
import type { WeightInfo } from '@/core/pure/scaleProtocol'

/** The events that decoupled parts of the app send each other, with their payloads. */
export interface BusEvents {
  /** The digits that a handheld's built-in scanner has read. */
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

/** Handlers run synchronously, in the order in which they were added. */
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
  /** Listens until the component is unmounted. In `setup`, pass `getCurrentInstance()`. */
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
