import { createApp } from 'vue'
import App from '@/app/App.vue'
import { launch } from '@/app/launch'
import '@/app/style.css'

launch()
createApp(App).mount('#app')
