/**
 * Exports an empty object as `signs`, without a single entry.
 */
export const signs = {}
