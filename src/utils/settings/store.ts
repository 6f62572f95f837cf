/** Ids of the stores whose centre shows how their people sell. */
export const salesTeamStores: string[] = (import.meta.env.VITE_SALES_TEAM_STORES ?? '11,12').split(
  ',',
)
/** The platform's number at the acquirer Lakala. */
export const lakalaPlatform = Number(import.meta.env.VITE_LAKALA_PLATFORM ?? 1)
/** Where a shop is taken to be until its owner has chosen the place; nowhere where it isn't set. */
export const startPlace: { lat: string; lng: string } = {
  lat: import.meta.env.VITE_START_LAT ?? '',
  lng: import.meta.env.VITE_START_LNG ?? '',
}
/** How the platform knows this product when it sends a merchant a code. */
export const productCode: string = import.meta.env.VITE_PRODUCT_CODE ?? 'morvane-cloud'
