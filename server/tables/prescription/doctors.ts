import type { ConsultationDoctor } from '@/records/prescription'
import { OUTSIDE, table } from '../../table'

/** Who is on duty for prescriptions. */
export const doctors = table<ConsultationDoctor>(
  'prescribingDoctors',
  () => [
    {
      id: 3301,
      uuid: 'doctor-3301',
      name: '沈知秋',
      img: `${OUTSIDE}/static/avatar/expert3301.png`,
      depart: '全科',
      title: '主治医师',
      goodAt: '常见病、慢性病的复诊与用药指导',
    },
  ],
  { settings: true },
)

/** Illnesses that the prescription partner knows. */
export const partnerDiseases = [
  '急性上呼吸道感染',
  '支气管炎',
  '中耳炎',
  '高血压',
  '过敏性鼻炎',
].map((name, index) => ({ name, id: 8801 + index }))
