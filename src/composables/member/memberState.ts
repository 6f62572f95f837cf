import { computed, reactive, ref, toRefs } from 'vue'
import { useConfig } from '@/app/config'
import { showToast } from '@/kit/dialogs'
import { thisPage } from '@/kit/page'
import { navigateTo } from '@/kit/pages'
import type { CompanyInfo, Membership } from '@/records/member'
import { isCertified, isFullMember, isMember, seesPrices } from '@/rules/member/member'
import { isAuth, lackOf } from '@/utils/request'
import type { Failure } from '@/utils/request/reply'
import { useRequest } from '../request'

/** The way to see what is for members of certified companies only: the membership, or first the certification. */
export const joinMembers = (isCertified: boolean): boolean =>
  navigateTo(isCertified ? '/open/index/index' : '/mine/company/company')

const PATHS = [
  ['membership', '/api/user/levelDetails'],
  ['company', '/api/morvaneCompany/info'],
] as const

/**
 * What a customer's membership and company open to him. Pages call `refresh` on every showing: when
 * somebody else has signed in, or nobody, nothing of the former user's rights stays.
 */
export function useMemberState() {
  const page = thisPage()
  const { getRequest } = useRequest()
  const { config } = useConfig()
  const state = reactive({
    membership: null as Membership | null,
    company: null as CompanyInfo | null,
  })
  let owner: unknown = ''
  /** What has been answered for him: until then nobody says that he is no member. */
  const answered = reactive(new Set<keyof typeof state>())
  const hasAnswered = ref(false)
  const hasFailed = ref(false)
  let failure: Failure | undefined
  let latest: Promise<void> | undefined
  let wanted = { withCompany: true }

  const refresh = (options = { withCompany: true }): Promise<void> => {
    wanted = options
    return (latest = ask())
  }
  async function ask(): Promise<void> {
    const asker = isAuth()
    if (owner !== asker) {
      Object.assign(state, { membership: null, company: null })
      answered.clear()
    }
    owner = asker
    const asked = !asker ? [] : wanted.withCompany ? PATHS : PATHS.slice(0, 1)
    const isWhole = () => asked.every(([field]) => answered.has(field))
    hasAnswered.value = isWhole()
    hasFailed.value = false
    await Promise.all(
      asked.map(async ([field, path]) => {
        const reply = await getRequest<object>(path)
        if (owner !== asker) return
        if (reply.ok) {
          state[field] = reply.data
          answered.add(field)
        } else failure = reply
      }),
    )
    if (owner !== asker) return
    hasAnswered.value = isWhole()
    hasFailed.value = !hasAnswered.value
  }

  /** For a step that goes by it: waits for the answers, asks again for a lost one, and tells why it can't be had. */
  async function isKnown({ withCompany } = wanted): Promise<boolean> {
    const isThere = () => hasAnswered.value || (!withCompany && answered.has('membership'))
    if (isThere()) return true
    await latest
    if (!isThere()) await refresh(wanted)
    return page.isTop && (isThere() || showToast(lackOf('会员信息', failure)))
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
    hasAnswered,
    isKnown,
    /** For a `PageState` around what is said of him. */
    answer: computed(() => ({
      value: hasAnswered.value,
      hasFailed: hasFailed.value,
      load: () => refresh(wanted),
    })),
  }
}
