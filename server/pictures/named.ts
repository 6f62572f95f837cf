import type { Drawings } from './drawings'

const files = import.meta.glob<{ default: Drawings }>('./named/*.ts', { eager: true })

/** The drawings of all files of `named/`; what two of them draw under one name would change unseen. */
export const named: Record<string, () => string> = {}
for (const file of Object.values(files))
  for (const [names, draw] of file.default)
    for (const name of names.split(' ')) {
      if (named[name]) throw new Error(`two pictures are called ${name}`)
      named[name] = draw
    }
