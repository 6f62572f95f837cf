/*
 * Checks that readScene understands JSON, named pairs and bare values read by their place, and
 * returns numbers as text.
 */
import { expect, test } from 'vitest'
import { readScene } from '@/rules/material/codeScene'

const TENANT = 'mvtenant0000001'

// By default '7_3_9' gives id 7, merchantId 3 and shopId 9. In '7__9' the gap drops merchantId,
// yet 9 stays shopId.
test.each([
  [
    '{"poid":7,"umid":12,"appId":"a","sid":null}',
    undefined,
    { id: '7', userMerchantId: '12', appId: 'a' },
  ],
  [
    `poid=7_acid=3_mid=11_${TENANT}`,
    undefined,
    { id: '7', acid: '3', merchantId: '11', appId: TENANT },
  ],
  [`12_${TENANT}`, undefined, { id: '12', appId: TENANT }],
  ['12', undefined, { id: '12' }],
  ['id=7', undefined, { id: '7' }],
  ['7_3_9', undefined, { id: '7', merchantId: '3', shopId: '9' }],
  [`7_3_${TENANT}`, ['id', 'acid', 'merchantId'], { id: '7', acid: '3', appId: TENANT }],
  ['7__9', undefined, { id: '7', shopId: '9' }],
  [undefined, undefined, {}],
])('the code text %s names %o: %o', (text, places, values) => {
  expect(readScene(text, places)).toEqual(values)
})
