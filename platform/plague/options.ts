/*
 * Serves the choices for forms, and holds the label tables and the area naming that other modules
 * use to show codes as text.
 */
import { isolationEnded, optionList, personStateText, registeredVisitor, registerTypeText } from '@codes/plague'
import { plagueService } from '@proto/plague/service'
import { areaName, areasBelow } from '../county'
import { serve } from '../serve'

/**
 * Includes registered visitors, because `presentIn` and `movedIn` give their rows this type.
 */
export const registerTypeNames: Record<string, string> = { ...registerTypeText, [registeredVisitor]: '登记访客' }
export const personStateNames: Record<string, string> = {
  1: '正常',
  2: '待核查',
  ...personStateText,
  [isolationEnded]: '结束隔离',
}

const lists: Record<string, Record<string, string>> = {
  [optionList.registerType]: registerTypeNames,
  [optionList.personState]: personStateNames,
}

/** Joins the names of areas, such as a county, a town and a village. Skips empty and repeated codes. */
export const namesOfLevels = (...codes: string[]) => Array.from(new Set(codes), areaName).join('')

export default serve(plagueService, {
  // An unknown `enumsName` gives an empty list, not an error.
  findEnumsList: ({ enumsName }) => ({
    resultsList: Object.entries(lists[enumsName] ?? {}).map(([value, label]) => ({ value, label })),
  }),
  // The app sends '0' for the top level, which `areasBelow` expects as an empty string.
  findAreaListByReq: ({ value }) => ({
    resultsList: areasBelow(value === '0' ? '' : value).map(({ code, name }) => ({ areaCode: code, areaName: name })),
  }),
})
