import { createApp, nextTick, type VNode } from 'vue'
import { onTestFinished } from 'vitest'
import { pageKey } from '@/kit/page'
import { newPage } from '@/kit/pages'

/** Draws components on a page of their own; the function runs again when what it reads changes. */
export async function draw(
  render: () => VNode | VNode[],
  page = newPage({ route: 'drawn', title: '' }),
): Promise<HTMLElement> {
  const place = document.body.appendChild(document.createElement('div'))
  const app = createApp({ render })
  app.provide(pageKey, page)
  app.mount(place)
  onTestFinished(() => {
    app.unmount()
    page.close()
    place.remove()
  })
  await nextTick()
  return place
}
