/** Tenants whose path of icons holds this word recruit promoters under a title of their own. */
export const ownRecruitment = {
  icons: import.meta.env.VITE_RECRUITMENT_ICONS ?? '',
  title: import.meta.env.VITE_RECRUITMENT_TITLE ?? '',
}
