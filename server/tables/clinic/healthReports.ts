import type { Role } from '../../backstage'
import type { Platform } from '../../platform'
import { table } from '../../table'

/** What a device has read from somebody's tongue and face. */
export interface HealthReport {
  id: number
  phone: string
  /** Whom it is about; a device that nobody told leaves it out. */
  name?: string
  /** Known to those who were given its address. */
  key: string
  date: string
  finding: string
}

export const healthReports = table<HealthReport>('healthReports', ({ daysAgo }) => [
  {
    id: 3971,
    phone: '13800000001',
    name: '林小满',
    key: crypto.randomUUID(),
    date: daysAgo(3).slice(0, 10),
    finding: '舌质淡红，苔薄白。气血平和，近期睡眠偏少，宜早睡。',
  },
])

function write({ rows, newId, daysAgo }: Platform, phone: string, name: string): void {
  const finding = '舌边有齿痕，苔白。脾气偏虚，宜少食生冷，适度运动。'
  const date = daysAgo(0).slice(0, 10)
  rows(healthReports).unshift({ id: newId(), phone, name, key: crypto.randomUUID(), date, finding })
}

/** Plays the device in the clinic. */
export const device: Role = {
  title: '诊所：健康检测设备',
  rows: (platform) =>
    [
      ['13800000001', '林小满'],
      ['13900000008', '王秀兰'],
    ].map(([phone = '', name = '']) => ({
      text: `检测 ${name} ${phone}`,
      steps: { 生成报告: () => write(platform, phone, name) },
    })),
}
