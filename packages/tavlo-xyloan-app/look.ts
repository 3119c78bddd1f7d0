export const loanBlue = '#2979ff'

/** The URL of a picture in `static/xyloan`. */
export const loanPicture = (name: string) => `./static/xyloan/${name}.svg`
