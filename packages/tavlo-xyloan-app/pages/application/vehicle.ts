import type { AssetRow } from './records'
import { loanFile } from '@codes/xyloan'

/** The form rows for a car or a farm machine. */
export function vehicleRows({ required }: { required: boolean }): AssetRow[] {
  return [
    { name: 'carType', label: '车型', required },
    { name: 'carIdNo', label: '车牌号', required },
    { name: 'marketVal', label: '市场估价', kind: 'wan', placeholder: '请输入市场估计', required: required && '请输入市场估计' },
    loanFile.valuation,
  ]
}
