/** How many ms an answer takes that comes late: longer than a few taps, also on a busy machine. */
export const LATE = 500
/** Until it is there, and the page has made something of it. */
export const answered = () => new Promise((resolve) => setTimeout(resolve, LATE + 200))
