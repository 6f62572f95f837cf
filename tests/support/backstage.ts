import type { Platform } from '@server/platform'

/** Plays the other side: presses a button of the first waiting row that names this. */
export function play(platform: Platform, name: string, step: string): void {
  const rows = platform.roles.flatMap((role) => role.rows(platform))
  const row = rows.find(({ text, steps }) => text.includes(name) && steps[step])
  if (!row) throw new Error(`backstage nobody can do ${step} about ${name}`)
  row.steps[step]!()
}
