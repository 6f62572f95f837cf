/** A file in a form that is still arriving. */
export interface SentFile {
  name: string
  type: string
  content: AsyncIterable<Uint8Array>
}

/** No form of ours says so much before its file. */
const LONGEST_HEAD = 4096

/** The form's field "file". What is in it is read when it is asked for, and nothing is held whole. */
export async function sentFile({ headers, body }: Request): Promise<SentFile | undefined> {
  const [, boundary] = /boundary="?([^";]+)/.exec(headers.get('content-type') ?? '') ?? []
  if (!boundary || !body) return undefined
  const reader = body.getReader()
  // The first boundary ends no line.
  let held = Buffer.from('\r\n')

  async function* until(mark: string): AsyncGenerator<Buffer> {
    for (;;) {
      const place = held.indexOf(mark)
      // The mark itself may have begun to arrive.
      const length = place < 0 ? Math.max(0, held.length - mark.length + 1) : place
      if (length) yield held.subarray(0, length)
      held = held.subarray(place < 0 ? length : place + mark.length)
      if (place >= 0) return
      const { done, value } = await reader.read()
      if (done) throw new Error('a form ended early')
      held = Buffer.concat([held, value])
    }
  }

  let length = 0
  async function text(mark: string): Promise<string> {
    let said = ''
    for await (const part of until(mark)) {
      if ((length += part.length) > LONGEST_HEAD) throw new Error('a form has no file')
      said += part
    }
    return said
  }

  for (;;) {
    await text(`\r\n--${boundary}`)
    const head = await text('\r\n\r\n')
    if (!head.includes(' name="file"')) continue
    return {
      name: /filename="([^"]*)/.exec(head)?.[1] ?? '',
      type: /^content-type: *([^;\s]*)/im.exec(head)?.[1] ?? '',
      content: until(`\r\n--${boundary}`),
    }
  }
}
