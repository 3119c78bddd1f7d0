// Not used by any page yet: available to feature packages.
type Callback = (error?: Error) => void

/* Validators for form rules that use a callback: it gets an error if the value is invalid. */

export function validateUnit(_rule: unknown, value: string, callback: Callback) {
  ['斤', '个', '袋'].includes(value) ? callback() : callback(new Error('请输入正确的单位'))
}

export function validateNum(_rule: unknown, value: string | number, callback: Callback) {
  Number(value) >= 0 ? callback() : callback(new Error('请输入不小于0的数字'))
}
