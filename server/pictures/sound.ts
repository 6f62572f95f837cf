/** A quiet tune as a WAV file, for whatever in the demo is heard: lessons, voice messages. */
const RATE = 8000
const NOTE = RATE / 2
const scale = [392, 440, 523.25, 587.33, 659.25, 783.99]

export function tune(name: string, seconds: number): Uint8Array<ArrayBuffer> {
  const file = new Uint8Array(44 + seconds * RATE)
  const head = new DataView(file.buffer)
  const word = (place: number, text: string) => file.set(Buffer.from(text), place)
  word(0, 'RIFF')
  head.setUint32(4, file.length - 8, true)
  word(8, 'WAVEfmt ')
  head.setUint32(16, 16, true)
  // Plain samples on one channel, a byte each.
  head.setUint32(20, 0x1_0001, true)
  head.setUint32(24, RATE, true)
  head.setUint32(28, RATE, true)
  head.setUint32(32, 0x8_0001, true)
  word(36, 'data')
  head.setUint32(40, seconds * RATE, true)
  let turn = [...name].reduce((sum, sign) => sum + sign.codePointAt(0)!, 7)
  let pitch = scale[0]!
  for (let sample = 0; sample < seconds * RATE; sample++) {
    if (sample % NOTE === 0) {
      turn = (turn * 31 + 11) % 997
      pitch = scale[turn % scale.length]!
    }
    const fading = Math.exp((-4 * (sample % NOTE)) / NOTE)
    file[44 + sample] = 128 + 60 * fading * Math.sin((2 * Math.PI * pitch * sample) / RATE)
  }
  return file
}
