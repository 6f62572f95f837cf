/** A picture that got lost on its way leaves its place empty, not torn, and comes once the network is back. */
export function followPictures(): void {
  const note = ({ type, target }: Event) => {
    if (target instanceof HTMLImageElement) target.toggleAttribute('data-lost', type === 'error')
  }
  // A picture's load never reaches the window.
  for (const type of ['load', 'error']) document.addEventListener(type, note, true)
  addEventListener('online', fetchLostPictures)
}

export function fetchLostPictures(): void {
  for (const picture of document.querySelectorAll<HTMLImageElement>('img[data-lost]'))
    picture.setAttribute('src', picture.src)
}
