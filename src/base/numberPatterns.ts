/** What may stand in a number field while somebody types: a lone sign and nothing at all too. */
export const SIGNED_INTEGER_PATTERN = /^[-+]?\d*$/

export const DASHES_ONLY_PATTERN = /^-+$/
