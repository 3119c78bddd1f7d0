/** Whether the text has 6 to 12 letters and digits, at least one of each. */
export const isPassword = (text: string) => /^(?!\d+$)(?![a-z]+$)[0-9a-z]{6,12}$/i.test(text)

/** What to tell the user about a password that `isPassword` rejects. */
export const passwordHint = (text: string) => text.length > 12 ? '密码长度在6-12位之间，需同时含有字母和数字' : '密码为6到12位，需同时含有字母和数字'

export const CODE_LENGTH = 6
