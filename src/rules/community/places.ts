import type { PostPlace } from '@/records/post'
import { regionCodes } from './posts'

interface FoundPlace {
  title: string
  address: string
  location: { lat: number; lng: number }
  ad_info?: { adcode?: string }
}

/** A place of the map as posts and teams keep it. */
export const placeFound = ({ title, address, location, ad_info }: FoundPlace): PostPlace => ({
  poiName: title,
  poiAddress: address,
  poiLongitude: location.lng,
  poiLatitude: location.lat,
  poiRegionalism: ad_info?.adcode ? regionCodes(ad_info.adcode) : undefined,
})

/** The fields that name a place to the server; none without a name. */
export const placeFields = ({
  poiName,
  poiAddress,
  poiLongitude,
  poiLatitude,
  poiRegionalism,
}: PostPlace): PostPlace =>
  poiName ? { poiName, poiAddress, poiLongitude, poiLatitude, poiRegionalism } : {}
