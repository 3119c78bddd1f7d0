/*
 * Describes three staff forms for `testForms`: how to reach each one, fill it in and send it, and
 * what success looks like. Two start at the task list and open a seeded applicant's card, while
 * the survey is reached directly by its loan id.
 */
import type { Stage } from '@platform/xyloan/seeds'
import type { Page } from 'playwright-core'
import { loansOf } from '@platform/xyloan/records'
import { seeded } from '@platform/xyloan/seeds'
import { fill, press, sees } from '../app'
import { testForms } from '../form-troubles'
import { admitted, answerAll, giveVerdict, openTask, staffPages, taskList } from './staff'

const loanOf = (stage: Stage) => loansOf(seeded(stage).item)[0]!.loanId!.value

/**
 * Returns the filling step instead of running it, so the seeded task is looked up only once the
 * test has a page.
 */
function fromList(stage: Stage, fillIn: (page: Page) => Promise<unknown>) {
  return async (page: Page) => {
    await openTask(page, seeded(stage).item.subjectName)
    await fillIn(page)
  }
}

testForms({
  'a first review': {
    as: '农信社初审',
    route: taskList,
    fill: fromList('bankFirst', async (page) => {
      await press(page, '去审核')
      await answerAll(page, { ...admitted, 风险是否可控: '否' })
      await giveVerdict(page, '复议')
    }),
    send: '提交',
    method: 'allAudit',
    done: '提交成功',
    isFinal: true,
  },
  'a premium check': {
    as: 'guaranteeCheck',
    route: taskList,
    fill: fromList('check', async (page) => {
      await fill(page, { 实缴保费: '3784', 多交金额: '0' })
      await giveVerdict(page)
    }),
    send: '提交',
    method: 'doCheckPay',
    done: '提交成功',
    isFinal: true,
  },
  'the draft of a survey': {
    as: 'guaranteeFirst',
    route: () => `${staffPages}/guarantee/survey?status=01&loanId=${loanOf('disbursed')}`,
    async fill(page) {
      await fill(page, { 企业财务状况: '平稳' })
      // The seeded loan already has a survey, so the new one counts as the second.
      await sees(page, '第2次保后')
    },
    send: '保存',
    method: 'saveAfterSurvey',
    done: '保存成功',
  },
})
