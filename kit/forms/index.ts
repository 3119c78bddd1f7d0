export { type Choices, choicesOf, readOf } from './choices'
export { fill, formKey, joinCodes, type Option, optionsOf, type Region, sentByKey } from './form'
export * from './rules'
export { labelOf, useOptions } from './use-options'
