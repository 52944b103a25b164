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

/** The mounted root screen, for whatever inspects the running app; nothing in the app reads it. */
export let appRoot: ComponentPublicInstance | undefined

/** Runs once, when the app's script loads. The screens wait for the shell's ready event. */
export function installPlugins(): void {
  const app = createApp(App)
  // What screens do by themselves ends as what their buttons do.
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

  // Registered first, so that the push service starts before the first screen.
  listenPushEvents()
  document.addEventListener('deviceready', () => void mountRootApp(app), { once: true })
}

async function mountRootApp(app: ReturnType<typeof createApp>): Promise<void> {
  keepPasswordsIn($qyNative.passwords)

  // Asked for before the screen, whose style sheets have the last word.
  router.beforeEach((to) => void (to.name !== 'login' && installScreenComponents(app)))
  router.beforeResolve(async (to) => {
    if (to.name !== 'login') await installScreenComponents(app)
  })
  appRoot = app.use(pinia).use(router).mount('#app')
  await router.isReady()
  // The first screen is painted before anything more is fetched.
  requestAnimationFrame(() => setTimeout(() => void installScreenComponents(app)))
}
