import { OPENING_KEY } from '@/rules/cipher'
import { environment } from '../request/environment'

/** The tenant under whose name buyers open what they have bought an account of. */
export const openingTenant: string = import.meta.env.VITE_OPENING_TENANT ?? environment().shareAppid

/** Known to the site where they open it. */
export const openingKey: string = import.meta.env.VITE_OPENING_KEY ?? OPENING_KEY

/** The first password of every account that is opened so; told to nobody where none is set. */
export const openingPassword: string = import.meta.env.VITE_OPENING_PASSWORD ?? ''

/** When orders can be picked up, where all stores keep the same hours. */
export const pickupHours: string = import.meta.env.VITE_PICKUP_HOURS ?? ''
