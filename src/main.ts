import { firstBanner } from './first'
// First: it says which styles override which.
import '@/app/style.css'
import { createApp } from 'vue'
import App from '@/app/App.vue'
import { registerComponents } from '@/app/components'
import { HOME, InitUpdateManager, MALL, startUp } from '@/app/launch'
import { startFromAddress } from '@/kit/address'
import { followFocus } from '@/kit/focus'
import { followForeground } from '@/kit/foreground'
import { keepScale } from '@/kit/keyboard'
import { late } from '@/kit/late'
import { followPictures } from '@/kit/lostPictures'
import { pagesOwner } from '@/utils/request'

// The largest picture in view comes while the page is still being drawn.
if (firstBanner) new Image().src = firstBanner
startUp()
startFromAddress(HOME, MALL, pagesOwner)
keepScale()
followFocus()
followForeground()
followPictures()
InitUpdateManager()
const app = createApp(App).use(registerComponents)
// What cannot be drawn leaves its own place empty, not the page.
app.config.errorHandler = (error) => console.error(error)
app.mount('#app')
if (matchMedia('(any-pointer: fine)').matches)
  void late(() => import('@/kit/mouse')).then(({ dragByMouse }) => dragByMouse())
