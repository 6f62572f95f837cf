import type {
  ConsultationDoctor,
  DialogueMessage,
  DiseaseTag,
  PrescriptionDrug,
} from '@/records/prescription'
import type { Relative } from '@/records/relative'
import { ageOf } from '../account/identity'
import { ageText } from '../person'
import { isOn } from '../loose'

/** The questions that are asked before the doctor comes, with what the patient's answers bring about. */

const message = (isMember: '0' | '1', msg: string): DialogueMessage => ({
  isMember,
  msg,
  type: 'TIMTextElem',
  flow: isMember === '1' ? 'out' : 'in',
})
export const patientSays = (msg: string): DialogueMessage => ({
  ...message('1', msg),
  nextShow: true,
})
export const doctorSays = (msg: string): DialogueMessage => ({
  ...message('0', msg),
  nextShow: true,
})

interface Talk {
  doctor: ConsultationDoctor
  diagnosis: DiseaseTag[]
  txtdrugs: PrescriptionDrug[]
}

export function opening(person: Relative, { doctor, diagnosis, txtdrugs }: Talk) {
  const illness = diagnosis.map(({ name }) => name).join()
  const drugs = txtdrugs.map(
    ({ drugName, number, unit, spec }) => `${drugName}${number}${unit}${spec}`,
  )
  const sex = isOn(person.sex) ? '男' : '女'
  return [
    message(
      '1',
      `${doctor.name}医生，您好。我是：${person.name}，${sex}，${ageText(ageOf(person)) || '未知岁'}， 我的病情是：${illness} ，病情已确定，本次问诊为复诊`,
    ),
    message(
      '1',
      '目前发病情况：未知；既往病史：未知；用药史：未知；药物过敏情况：未知；用药禁忌情况：未知。',
    ),
    message('1', `我需要以下：${drugs.length}种药品：(${drugs.join()})`),
    doctorSays(`您描述的患有${illness}是否在线下医院确诊过？`),
  ]
}

/** What an answer leads to. */
export interface Step {
  /** The patient's words, and the question that follows them; after the last one there is none. */
  says?: string
  next?: string
  /** The question stays open, since nobody is treated online then. */
  refusal?: string
  /** He has to say what exactly. */
  asks?: 'allergy' | 'abnormality'
}
interface Question {
  yes: Step
  no: Step
}

const LIVER = '请问有无肝、肾功能异常？'

export const questionsAbout = (drugs: PrescriptionDrug[]): Question[] => [
  {
    yes: {
      says: '是，我确定',
      next: `您确定使用过${drugs.map(({ drugName }) => drugName).join()}，使用后并无不适症状？`,
    },
    no: {
      refusal: '根据互联网医院相关规定，在线问诊仅适合复诊患者，如您是初诊请到就近医院就医。',
    },
  },
  {
    yes: { says: '是，我确定', next: '您是否有药物过敏？' },
    no: {
      refusal: '根据互联网医院相关规定，若您需要的药品未服用过，医生不能为您进行在线问诊开具处方。',
    },
  },
  { yes: { asks: 'allergy' }, no: { says: '无', next: LIVER } },
  { yes: { asks: 'abnormality' }, no: { says: '没有' } },
]

/** What is asked where an answer needs words. */
export const details = {
  allergy: { title: '输入过敏药品', placeholder: '请输入过敏源', next: LIVER },
  abnormality: { title: '身体异常项', placeholder: '请输入身体异常项', next: undefined },
}

/** As many as there are once all is answered. */
export const ALL_SAID = 11

/** The buttons from left to right, each with whether it means yes. */
export function buttonsAt(count: number): [text: string, isYes: boolean][] {
  if (count < 8) return [['否', false], ['是，我确定', true]] // prettier-ignore
  return count < 10 ? [['是', true], ['否', false]] : [['有', true], ['没有', false]] // prettier-ignore
}
