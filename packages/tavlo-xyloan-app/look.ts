export const loanBlue = '#2979ff'

/** The address of one of the loan pages' own pictures. */
export const loanPicture = (name: string) => `./static/xyloan/${name}.svg`
