// First: it says which styles override which.
import '@/app/style.css'
import { createApp } from 'vue'
import App from '@/app/App.vue'
import { registerComponents } from '@/app/components'
import { HOME, InitUpdateManager, MALL, startUp } from '@/app/launch'
import { startFromAddress } from '@/kit/address'
import { followForeground } from '@/kit/foreground'

startUp()
startFromAddress(HOME, MALL)
followForeground()
InitUpdateManager()
createApp(App).use(registerComponents).mount('#app')
if (matchMedia('(any-pointer: fine)').matches)
  void import('@/kit/mouse').then(({ dragByMouse }) => dragByMouse())
