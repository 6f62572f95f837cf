import type { Config } from '@/records/config'

/** What buyers are promised, in a few words each: by the platform itself, or by its stores. */
export function promisesOf(config: Config, isPlatform: boolean): string[] {
  const { b2c_service_guarantee, o2o_service_guarantee } = config
  return String((isPlatform ? b2c_service_guarantee : o2o_service_guarantee) ?? '')
    .split(';')
    .filter((promise) => promise.trim())
}
