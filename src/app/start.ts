import { createApp, type ComponentPublicInstance } from 'vue'
import { onScreenLeft, qyHistoryBack, router } from '@/core/router'
import { keepPasswordsIn } from '@/core/state/credentials'
import { pinia } from '@/core/state/store'
import { $qyNative } from '@/device/bridge'
import { listenPushEvents } from '@/device/push'
import { listenScannerGun } from '@/device/scannerGun'
import { endReading } from '@/server'
import { installScreenComponents, installUiComponents } from '@/ui/kit/install'
import { endFailed } from '@/ui/messages'
import App from './App.vue'
import { refuseBlindTaps } from './blindTaps'
import { qyClear, qyFastClick } from './directives'
import { addAlways, fixIosResize } from './pageSetup'
import { installServices } from './services'

/** The mounted root component, for tools that inspect the running app; the app itself doesn't use it. */
export let appRoot: ComponentPublicInstance | undefined

/** Called once, when the app's script loads. The first screen waits for the shell's "deviceready" event. */
export function installPlugins(): void {
  const app = createApp(App)
  // Treats errors in lifecycle hooks and watchers like those of buttons.
  app.config.errorHandler = endFailed
  installUiComponents(app)
  installServices(app)
  app.directive('qyClear', qyClear)
  app.directive('qyFastClick', qyFastClick)
  app.directive('qy-history-back', qyHistoryBack)

  fixIosResize()
  refuseBlindTaps()
  addAlways()
  listenScannerGun(document.body)
  onScreenLeft(endReading)

  // Registered before the mount, so that the push service starts before the first screen.
  listenPushEvents()
  document.addEventListener('deviceready', () => void mountRootApp(app), { once: true })
}

async function mountRootApp(app: ReturnType<typeof createApp>): Promise<void> {
  keepPasswordsIn($qyNative.passwords)

  // Requested before the screen's code, so that the screen's styles load last and win.
  router.beforeEach((to) => void (to.name !== 'login' && installScreenComponents(app)))
  router.beforeResolve(async (to) => {
    if (to.name !== 'login') await installScreenComponents(app)
  })
  appRoot = app.use(pinia).use(router).mount('#app')
  await router.isReady()
  // Waits until the first screen is painted before loading anything else.
  requestAnimationFrame(() => setTimeout(() => void installScreenComponents(app)))
}
