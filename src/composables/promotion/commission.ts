import { computed, ref } from 'vue'
import { onShow, thisPage } from '@/kit/page'
import type { Page } from '@/kit/pages'
import type { Activity } from '@/records/activity'
import type { Config } from '@/records/config'
import type { Loose } from '@/records/loose'
import type { Product } from '@/records/product'
import type { User } from '@/records/user'
import { isCrossBorder } from '@/rules/delivery'
import { isOn, same } from '@/rules/loose'
import { cents } from '@/rules/money'
import { currentUser, getRequest, getStorage } from '@/utils/request'

/** One question for each page and person, however many lists stand on the page. */
const answers = new WeakMap<Page, { id: unknown; person: Promise<User | undefined> }>()

function askPerson(page: Page, id: unknown): Promise<User | undefined> {
  const known = answers.get(page)
  if (known && known.id === id) return known.person
  const person = getRequest<User>('/api/user/my').then((reply) =>
    reply.ok ? reply.data : undefined,
  )
  answers.set(page, { id, person })
  return person
}

/** The store whose goods lists show, unless it is a small shop. */
export const currentStoreId = (): Loose | undefined =>
  getStorage('smallShop') ? undefined : getStorage('MERCHANT')?.id

/**
 * What the viewer earns with a sold piece. Only partners see it, and the owner of a small shop on the
 * goods of the store that his shop sells from.
 */
export function useCommission(config: () => Config, storeId = currentStoreId) {
  const page = thisPage()
  const person = ref<User>()

  async function getMy() {
    const id = currentUser()?.id
    if (person.value?.id !== id) person.value = undefined
    if (!id) return
    const answer = await askPerson(page, id)
    if (currentUser()?.id === id) person.value = answer
  }
  void getMy()
  onShow(getMy)

  const earns = computed(() => {
    const owned = person.value?.listShopBase?.[0]?.merchant_id
    return same(person.value?.isDistriUser, 2) || same(owned, storeId())
  })
  return {
    commissionOf: (goods: Pick<Product | Activity, 'isOtc' | 'commission'>) =>
      isOn(config().is_open_shop) &&
      earns.value &&
      !isCrossBorder(goods) &&
      cents(goods.commission) > 0
        ? goods.commission
        : undefined,
  }
}
