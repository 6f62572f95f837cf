/** Ids of the stores whose centre shows how their people sell. */
export const salesTeamStores: string[] = (import.meta.env.VITE_SALES_TEAM_STORES ?? '11,12').split(
  ',',
)
