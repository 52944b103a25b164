import type { App, Component } from 'vue'
import { startTags } from './startTags'

function register(app: App, tags: Record<string, Component>): void {
  for (const [tag, component] of Object.entries(tags)) app.component(tag, component)
}

/** Registers the tags of the first screen. */
export function installUiComponents(app: App): void {
  register(app, startTags)
}

let screenTagsInstalled: Promise<void> | undefined

/** Registers the tags of all further screens, whose code loads while the user signs in. */
export function installScreenComponents(app: App): Promise<void> {
  screenTagsInstalled ??= import('./screenTags').then(({ screenTags }) => register(app, screenTags))
  return screenTagsInstalled
}
