/*
 * Holds two questionnaires with their questions in the order of columnList. The kind of a question
 * is a number in fieldType, and where it offers choices they stand in one fieldValue text, parted
 * by commas. Question ids differ across both forms, 9311 to 9319 and 9321 to 9328.
 */
import type { Question, Questionnaire } from '@/records/form'
import { table } from '../../table'

/**
 * What `more` holds is spread last and wins; without it the question has no isRequired at all.
 */
const ask = (
  id: number,
  fieldType: number,
  fieldName: string,
  more: Partial<Question> = {},
): Question => ({ id, fieldType, fieldName, ...more })

/** Questions that the tenant asks his customers. */
export const questionnaires = table<Questionnaire & { code: string }>('questionnaires', () => [
  {
    id: 9301,
    code: 'wj9301',
    title: '春茶口味小调查',
    columnList: [
      ask(9311, 1, '怎么称呼您', { isRequired: 1 }),
      ask(9312, 1, '手机号码', { isRequired: 1, dataType: 1 }),
      ask(9313, 2, '平时喝茶多吗', { isRequired: 1, fieldValue: '每天,每周几次,偶尔' }),
      ask(9314, 3, '喜欢哪些茶', { fieldValue: '绿茶,红茶,乌龙,白茶' }),
      ask(9315, 5, '一次买多少', { fieldValue: '一两,半斤,一斤以上' }),
      ask(9316, 8, '什么时候方便回访'),
      ask(9317, 9, '常去的门店'),
      ask(9318, 7, '晒晒您的茶席'),
      ask(9319, 4, '还想对我们说'),
    ],
  },
  {
    id: 9302,
    code: 'wj9302',
    title: '礼盒包装满意度',
    columnList: [
      ask(9321, 2, '收到时包装完好吗', { isRequired: 1, fieldValue: '完好,有磕碰,破损' }),
      ask(9322, 3, '最看重什么', { fieldValue: '材质,颜色,手感,环保' }),
      ask(9323, 5, '送给谁', { fieldValue: '家人,客户,自己' }),
      ask(9324, 1, '联系电话', { dataType: 1 }),
      ask(9325, 8, '收到的时间'),
      ask(9326, 9, '收货地区'),
      ask(9327, 7, '开箱照片'),
      ask(9328, 4, '建议'),
    ],
  },
])
