import { showToast } from '@/kit/dialogs'
import { send } from '@/kit/network'
import type { Loose } from '@/records/loose'
import { mapService, setStorage } from './request'

export interface Position {
  lat: Loose
  lng: Loose
}

export interface Region {
  province: string
  city: string
  district?: string
  location: { lat: number; lng: number }
}

export interface MapPlace {
  address: string
  location: { lat: number; lng: number }
  ad_info: Region
}

/** The map service's result. What it refuses is told to the user. */
async function ask<T>(step: string, fields: Record<string, string>): Promise<T | undefined> {
  const query = new URLSearchParams({ ...fields, key: mapService.key })
  const answer = await send({
    address: `${mapService.url}/${step}?${query}`,
    method: 'GET',
    headers: {},
  })
  try {
    const { status, message, result } = JSON.parse(answer?.text ?? '')
    if (status === 0) return result
    showToast(message)
  } catch {
    console.warn(`map: no answer to ${step}`)
  }
  return undefined
}

const text = ({ lat, lng }: Position) => `${lat},${lng}`

/** The place of an address. */
export const geocoder = (address: string) => ask<MapPlace>('geocoder', { address })

/** The place at a position; its region is the one that payments and lists go by from now on. */
export async function reverseGeocoder(position: Position): Promise<MapPlace | undefined> {
  const place = await ask<MapPlace>('geocoder', { location: text(position) })
  if (place) setStorage('loctionAddressMap', place.ad_info)
  return place
}

/** In metres. */
export async function calculateDistance(
  from: Position,
  to: Position,
  mode = 'straight',
): Promise<number | undefined> {
  const result = await ask<{ elements: { distance: number }[] }>('distance', {
    mode,
    from: text(from),
    to: text(to),
  })
  return result?.elements[0]?.distance
}

/** Whether a delivery may go so far; the user is told when it may not. */
export async function calculate(
  from: Position,
  to: Position,
  maxKilometres: number,
): Promise<boolean> {
  const distance = await calculateDistance(from, to)
  if (distance === undefined) return false
  if (distance / 1000 <= maxKilometres) return true
  return showToast('非常抱歉，您的配送地址超出我们的配送服务范围')
}

export interface FoundPlace {
  title: string
  address: string
  location: { lat: number; lng: number }
  /** In metres. */
  distance?: number
  /** The code of its district. */
  ad_info?: { adcode?: string }
}

/** Places by words in their name or address, the nearest to a position first. */
export async function searchPlaces(
  words: string,
  near?: Position,
): Promise<FoundPlace[] | undefined> {
  const fields = { keyword: words, ...(near && { location: text(near) }) }
  const result = await ask<{ places?: FoundPlace[] }>('place', fields)
  return result && (result.places ?? [])
}
