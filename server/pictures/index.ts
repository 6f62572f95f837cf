import { productShot } from './products'

export function picture(path: string): string {
  return productShot(path.replace(/^.*\//, ''))
}
