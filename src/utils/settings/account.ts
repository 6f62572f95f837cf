/** Message templates of the nine kinds of notices to staff, in the order of their switches. */
export const pushTemplates: string[] = (
  import.meta.env.VITE_PUSH_TEMPLATES ?? '101,102,103,104,105,106,107,108,109'
).split(',')
