/*
 * Turns the progress of a loan's drawdown into the steps of a timeline. `firstSteps` and
 * `laterSteps` describe their own opening steps and both end with `payout`. Each step goes through
 * `step`, which splits its lines into texts and groups of pictures. A line for a document also
 * appears among the texts, as "-", and its pictures are listed separately if there are some.
 */
import type { XyFiles } from '@proto/xyloan/application'
import type { AgainDraw, FirstDraw } from '@proto/xyloan/drawdown-progress'
import type { FileKind } from '../../files'
import { loanFile } from '@codes/xyloan'
import { timeFormat, wanFormat } from '../../filters'
import { yuan } from '../../money'

interface Done { opUsername: string, opDate?: { seconds: number }, files?: XyFiles.AsObject }

/**
 * One step in the timeline of a drawdown. A line shows a text, or the pictures of one kind of document. If the step has
 * not been done yet, its lines show "-".
 */
function step(name: string, done: Done | undefined, lines: Record<string, string | FileKind | undefined>) {
  // A step that is not done, or has no files, simply yields no pictures.
  const picturesOf = (kind: FileKind) => done?.files?.listList.filter(file => file.fileCategory === kind.category) ?? []
  return {
    title: done?.opUsername ? `${name}（${done.opUsername}）` : name,
    time: timeFormat(done?.opDate),
    facts: Object.fromEntries(
      Object.entries(lines).map(([name, line]) => [`${name}：`, (typeof line === 'string' && line) || '-']),
    ),
    documents: Object.entries(lines)
      .map(([name, line]) => ({ name, pictures: typeof line === 'object' ? picturesOf(line) : [] }))
      .filter(({ pictures }) => pictures.length),
  }
}
export type DrawdownStep = ReturnType<typeof step>

/**
 * Confirmation letter and payout are the same for a first and a later drawdown, so both message
 * types are accepted.
 */
function payout({ issueConfirmation: letter, makeLoans: loan }: FirstDraw.AsObject | AgainDraw.AsObject) {
  return [
    step('出确认函', letter, { 确认放款金额: wanFormat(letter?.confirmAmount), 确认函: loanFile.confirmation }),
    step('放款', loan, {
      放款金额: wanFormat(loan?.loanAmount),
      保证合同: loanFile.guaranteeContract,
      借款合同: loanFile.loanContract,
      审核意见: loan?.comment,
    }),
  ]
}

/**
 * The amounts are formatted only if present. Otherwise the empty value reaches `step`, which shows
 * "-".
 */
export function firstSteps(drawdown: FirstDraw.AsObject) {
  const { payPremiums: paid, checkProtect: checked } = drawdown
  return [
    step('缴纳保费', paid, { 缴纳金额: paid?.payAmount && yuan(paid.payAmount), 缴费证明: loanFile.payment }),
    step('核保', checked, {
      实缴保费: checked?.payInAmount && yuan(checked.payInAmount),
      收费凭证: loanFile.feeReceipt,
      审核意见: checked?.comment,
    }),
    ...payout(drawdown),
  ]
}

/**
 * A later drawdown starts with an application instead of the premium and its check.
 */
export function laterSteps(drawdown: AgainDraw.AsObject) {
  return [step('支用申请', drawdown.drawApply, { 支用金额: wanFormat(drawdown.drawApply?.drawOnAmount) }), ...payout(drawdown)]
}
