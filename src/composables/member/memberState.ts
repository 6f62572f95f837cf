import { computed, reactive, ref, toRefs } from 'vue'
import { useConfig } from '@/app/config'
import { navigateTo } from '@/kit/pages'
import type { CompanyInfo, Membership } from '@/records/member'
import { isCertified, isFullMember, isMember, seesPrices } from '@/rules/member/member'
import { isAuth, lackOf } from '@/utils/request'
import { isRefusal, type Failure } from '@/utils/request/reply'
import { useAsking } from '../asking'
import { useRequest } from '../request'

/** The way to see what is for members of certified companies only: the membership, or first the certification. */
export const joinMembers = (isCertified: boolean): boolean =>
  navigateTo(isCertified ? '/open/index/index' : '/mine/company/company')

const PATHS = {
  membership: '/api/user/levelDetails',
  company: '/api/morvaneCompany/info',
}
type Field = keyof typeof PATHS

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
  /** What the page goes by, and what of it was answered: until then nobody says that he is no member. */
  const wanted = ref<Field[]>(['membership', 'company'])
  const answered = reactive(new Map<Field, 'known' | 'refused'>())
  const failure = ref<Failure>()

  const { load, isKnown: waitsFor } = useAsking(async () => {
    const asker = isAuth()
    if (owner !== asker) {
      Object.assign(state, { membership: null, company: null })
      answered.clear()
    }
    owner = asker
    failure.value = undefined
    if (!asker) return
    await Promise.all(
      wanted.value.map(async (field) => {
        const reply = await getRequest<object>(PATHS[field])
        if (owner !== asker) return
        if (reply.ok) state[field] = reply.data
        else failure.value = reply
        if (reply.ok) answered.set(field, 'known')
        else if (isRefusal(reply) && !answered.has(field)) answered.set(field, 'refused')
      }),
    )
  })
  function refresh({ withCompany = true } = {}): Promise<void> {
    wanted.value = withCompany ? ['membership', 'company'] : ['membership']
    return load()
  }

  const lack = () => lackOf('会员信息', failure.value)
  const hasAll = (fields = wanted.value) =>
    !isAuth() || fields.every((field) => answered.has(field))
  const knows = (fields = wanted.value) =>
    !isAuth() || fields.every((field) => answered.get(field) === 'known')
  /** For a step that only leads on: of whom the server refuses to say it, he is taken for no member. */
  const isAnswered = (...fields: Field[]): Promise<boolean> => {
    const asked = fields.length ? fields : undefined
    return waitsFor(
      () => knows(asked),
      lack,
      () => hasAll(asked),
    )
  }
  /** For a step that costs something. */
  const isKnown = (field: Field): Promise<boolean> => waitsFor(() => knows([field]), lack)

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
    isKnown,
    isAnswered,
    /** For a `PageState` around what is said of him. */
    answer: computed(() => ({
      value: hasAll(),
      hasFailed: !!failure.value,
      load,
    })),
  }
}
