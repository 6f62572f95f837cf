import { computed, reactive, toRefs } from 'vue'
import { useConfig } from '@/app/config'
import { navigateTo } from '@/kit/pages'
import type { CompanyInfo, Membership } from '@/records/member'
import { isCertified, isFullMember, isMember, seesPrices } from '@/rules/member/member'
import { isAuth } from '@/utils/request'
import { useRequest } from '../request'

/** The way to see what is for members of certified companies only: the membership, or first the certification. */
export const joinMembers = (isCertified: boolean): boolean =>
  navigateTo(isCertified ? '/open/index/index' : '/mine/company/company')

/**
 * What a customer's membership and company open to him. Pages call `refresh` on every showing: when
 * somebody else has signed in, or nobody, nothing of the former user's rights stays.
 */
export function useMemberState() {
  const { getRequest } = useRequest()
  const { config } = useConfig()
  const state = reactive({
    membership: null as Membership | null,
    company: null as CompanyInfo | null,
  })
  let owner: unknown = ''

  async function refresh({ withCompany = true } = {}): Promise<void> {
    const asker = isAuth()
    if (owner !== asker) Object.assign(state, { membership: null, company: null })
    owner = asker
    if (!asker) return
    const fill = async (field: keyof typeof state, path: string) => {
      const reply = await getRequest<object>(path)
      if (reply.ok && owner === asker) state[field] = reply.data
    }
    await Promise.all([
      fill('membership', '/api/user/levelDetails'),
      withCompany && fill('company', '/api/morvaneCompany/info'),
    ])
  }

  const viewer = {
    isMember: computed(() => isMember(state.membership)),
    isFullMember: computed(() => isFullMember(state.membership)),
    isCertified: computed(() => isCertified(state.company)),
  }
  return {
    ...toRefs(state),
    ...viewer,
    /** Prices are for everybody, or for members of certified companies. */
    showsPrices: computed(() =>
      seesPrices(config.value, {
        isMember: viewer.isFullMember.value,
        isCertified: viewer.isCertified.value,
      }),
    ),
    refresh,
  }
}
