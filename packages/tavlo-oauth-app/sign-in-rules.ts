/** Whether the text has 6 to 12 letters and digits, at least one of each. */
export const isPassword = (text: string) => /^(?!\d+$)(?![a-z]+$)[0-9a-z]{6,12}$/i.test(text)

export const PASSWORD_HINT = '密码由6位数字加字母组成'
export const CODE_LENGTH = 6
