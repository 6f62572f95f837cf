import './first'
// First: it says which styles override which.
import '@/app/style.css'
import { createApp } from 'vue'
import App from '@/app/App.vue'
import { registerComponents } from '@/app/components'
import { HOME, InitUpdateManager, MALL, startUp } from '@/app/launch'
import { startFromAddress } from '@/kit/address'
import { followForeground } from '@/kit/foreground'
import { late } from '@/kit/late'
import { pagesOwner } from '@/utils/request'

startUp()
startFromAddress(HOME, MALL, pagesOwner)
followForeground()
InitUpdateManager()
const app = createApp(App).use(registerComponents)
// What cannot be drawn leaves its own place empty, not the page.
app.config.errorHandler = (error) => console.error(error)
app.mount('#app')
if (matchMedia('(any-pointer: fine)').matches)
  void late(() => import('@/kit/mouse')).then(({ dragByMouse }) => dragByMouse())
