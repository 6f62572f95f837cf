import { shallowRef } from 'vue'
import type { Position } from '@/utils/qqmap'

/** A place that somebody has chosen on the map. */
export interface Place {
  name: string
  address: string
  longitude: number
  latitude: number
}

/** The open chooser, told the place, or nothing when the user turned back. */
export const openPlaceChooser = shallowRef<{
  near?: Position
  settle: (place?: Place) => void
}>()

/** Lets the user choose a place, among those near a position first; nothing when he turned back. */
export function choosePlace(near?: Position): Promise<Place | undefined> {
  openPlaceChooser.value?.settle()
  return new Promise((resolve) => {
    openPlaceChooser.value = {
      near,
      settle(place) {
        openPlaceChooser.value = undefined
        resolve(place)
      },
    }
  })
}
