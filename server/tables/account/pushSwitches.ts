import { table } from '../../table'

export const MASTER = '0'

/** Which notices staff have turned off; the others come. */
export const pushSwitches = table<{ uid: number; templateId: string }>('pushSwitches', () => [], {
  ownerOf: ({ uid }) => uid,
  onceBy: ({ uid, templateId }) => [uid, templateId],
})

/** The notices that there are, by their message templates. */
export const pushTemplates = Array.from({ length: 9 }, (_, index) => String(101 + index))
