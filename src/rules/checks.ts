/** What a form must have, and what its user is told where it hasn't. */
export type Check = [isFine: unknown, message: string]

/** What is missing or wrong first; nothing when the form can be sent. */
export const firstProblem = (checks: Check[]): string | undefined =>
  checks.find(([isFine]) => !isFine)?.[1]
