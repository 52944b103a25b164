import '@/ui/kit/theme.css'
import { createApp } from 'vue'
import { qyHistoryBack, router } from '@/core/router'
import { pinia, store } from '@/core/state/store'
import { installScreenComponents, installUiComponents } from '@/ui/kit/install'
import GalleryCase from './GalleryCase.vue'
import GalleryPage from './GalleryPage.vue'

const app = createApp(GalleryPage)
installUiComponents(app)
app.component('GalleryCase', GalleryCase).directive('qy-history-back', qyHistoryBack)
// Without a sign-in, the router would only open the sign-in screen.
store.loginer.loginFlag ||= 'gallery'
// The gallery uses the router only for the back key.
void installScreenComponents(app).then(() => app.use(pinia).use(router).mount('#app'))
