/** Whom readers can ask where a material comes with nobody's card. What is empty isn't shown. */
export const adviser = {
  realName: import.meta.env.VITE_ADVISER_NAME ?? '',
  phone: import.meta.env.VITE_ADVISER_PHONE ?? '',
  imageMap: import.meta.env.VITE_ADVISER_PHOTO ?? '',
  qrCode: import.meta.env.VITE_ADVISER_CODE ?? '',
}

/** The number of the clinic platform's landing page. */
export const clinicPhone: string = import.meta.env.VITE_CLINIC_PHONE ?? ''
