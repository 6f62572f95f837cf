import { computed, shallowRef } from 'vue'
import { showToast } from '@/kit/dialogs'
import { everyPage } from '@/kit/pages'
import type { Config } from '@/records/config'
import { readJson } from '@/rules/loose'
import { getRequest, getStorage, lackOf, setStorage } from '@/utils/request'
import type { Failure } from '@/utils/request/reply'
import { appState } from './state'

const current = shallowRef<Config>()
let underWay: Promise<Config> | undefined
/** Why the latest ones can't be had. */
let failure: Failure | undefined

/** The tenant's configuration as it was last stored; empty before the first answer. */
export function storedConfig(): Config {
  return (current.value ??= readJson<Config>(getStorage('configRes'), {}))
}

/** Asks for the configuration; calls at the same time share one request. Without an answer the stored one stays. */
export function fetchConfig(loading = false): Promise<Config> {
  if (underWay) return underWay
  const mine: Promise<Config> = getRequest<Config | null>('/api/config', {}, loading).then(
    (reply) => {
      // The tenant has changed meanwhile: this answer speaks of the former one.
      if (underWay !== mine) return underWay ?? storedConfig()
      underWay = undefined
      failure = reply.ok ? undefined : reply
      // A tenant may have no settings of his own; those that he had stay.
      if (reply.ok && (reply.data || !getStorage('configRes'))) keepConfig(reply.data ?? {})
      return storedConfig()
    },
  )
  return (underWay = mine)
}

/** Whoever needs settings goes on with the stored ones at once; the fresh ones replace them when they come. */
export async function knownConfig(): Promise<Config> {
  const asked = fetchConfig()
  // Where there were none, there may be some by now.
  return Object.keys(storedConfig()).length ? storedConfig() : asked
}

/** For a step that goes by the settings: a phone may have none yet, and its user is told. */
export async function hasSettings(): Promise<boolean> {
  await knownConfig()
  return !!getStorage('configRes') || showToast(lackOf('商城设置', failure))
}

export function keepConfig(config: Config): void {
  setStorage('configRes', JSON.stringify(config))
  current.value = config
}

/** The tenant has changed: nothing of the former one's settings stays. */
export function forgetConfig(): void {
  setStorage('configRes', undefined)
  current.value = underWay = undefined
  failure = undefined
  appState.mainStyle = {}
}

/** The configuration for templates: always the latest that has arrived. */
export function useConfig() {
  return { config: computed(storedConfig), fetchConfig, knownConfig }
}

const coloursOf = (config: Config) =>
  readJson<Record<string, string> | null>(config.mainColor, null)

/** Loads the configuration and the tenant's colours; the defaults stay where no answer comes. */
export async function upColor(skipStored = false): Promise<void> {
  if (!skipStored && getStorage('configRes')) appState.mainStyle = coloursOf(storedConfig())
  const config = await fetchConfig()
  if (getStorage('configRes')) appState.mainStyle = coloursOf(config)
}

/** The configuration as it is now; the app wears its colours from then on. */
export async function getwxConfig(): Promise<Config> {
  await upColor(true)
  return storedConfig()
}

// Few pages ask for it themselves, and all of them show by it.
everyPage(() => ({ reconnect: () => void (failure && upColor(true)) }))
