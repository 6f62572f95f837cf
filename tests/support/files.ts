import { vi } from 'vitest'

export const picture = (name = 'photo.png') => new File([name], name, { type: 'image/png' })

/** The next chooser that opens ends with these files; without any the person turns back. */
export function chooses(...files: File[]): void {
  vi.spyOn(HTMLInputElement.prototype, 'click').mockImplementationOnce(function (
    this: HTMLInputElement,
  ) {
    Object.defineProperty(this, 'files', { value: files })
    this.dispatchEvent(new Event(files.length ? 'change' : 'cancel'))
  })
}
