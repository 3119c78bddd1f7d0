/*
 * Follows the surveys made after a loan is paid out, from draft through submission to a
 * colleague's review, often with replies that get lost on the way. Where a failure is set up, the
 * test taps on through the app and then reads the stored surveys, to see that none is missing or
 * stored twice. In these records `afterState` is '01' for a draft, '02' once submitted and '00'
 * once approved.
 */
import type { Page } from 'playwright-core'
import { accountOf } from '@platform/users'
import { filesOf } from '@platform/xyloan/files'
import { loansOf, surveys } from '@platform/xyloan/records'
import { seeded } from '@platform/xyloan/seeds'
import { xyloanExtraService } from '@proto/xyloan/service'
import { choose, expect, field, fill, it, platform, press, sees, signIn, text, top } from '../app'
import { attach, cardOf, chooseDay, openTask, picturesOf, staffPages, submit, taskList } from './staff'

const findings = { 项目运作和资金使用情况: '已购种苗', 企业财务状况: '平稳', 反担保物状况: '完好', 项目监察结论: '继续观察', 项目监察人: '周明' }

/**
 * A draft can be saved without these answers, but submitting it without a survey date is refused.
 */
async function fillSurvey(page: Page) {
  await choose(page, '建议分类', '关注')
  await chooseDay(page, '调查日期')
  await chooseDay(page, '审查日期')
  await fill(page, findings)
}

it('saves a survey of a borrower (保后调查) as a draft, submits it and lets a colleague review it', { timeout: 120_000 }, async ({ page, phoneOf, allowedErrors }) => {
  allowedErrors.push(/Failed to load resource|UNAVAILABLE|暂时无法连接/)
  const { item } = seeded('disbursedByOtherBank')
  await signIn(page, 'guaranteeFirst', `${staffPages}/guarantee/manage`)
  await cardOf(page, item.subjectName).getByRole('button', { name: '新建' }).click()
  await attach(page, '现场照片')
  // Simulate a service whose list of surveys leaves out their findings. To find out whether the new survey was stored, the app must load it
  // separately.
  const listed = () => surveys.where({ loanId: loansOf(item)[0]!.loanId }).all.map(({ afterId, surveytype, afterState, surveyDate }) => ({ afterId, surveytype, afterState, surveyDate }))
  platform.answer(xyloanExtraService, { findAfterSurveyByLoanId: () => ({ resultsList: listed() }) })
  platform.trouble('saveAfterSurvey', 'lost')
  await press(page, '保存')
  await sees(page, '保存成功', '等待上报')
  // The draft has no survey date yet, and a missing date must not appear as the start of Unix time
  // in 1970.
  expect(await top(page).textContent()).not.toContain('1970')

  await press(page, '新建')
  // Opening a second form and leaving it must store nothing. The check for a single survey at the
  // end relies on this.
  await sees(page, '第2次保后', '建议分类')
  await press(page, '返回')

  await press(page, '等待上报')
  await picturesOf(page, '现场照片').waitFor()
  await press(page, '上报')
  await top(page).locator('.van-field__error-message', { hasText: '请选择调查日期' }).waitFor()
  await fillSurvey(page)
  platform.trouble('sendAfterSurvey', 'lost')
  // The lookup that could tell whether the survey arrived fails too, so the app can only show a
  // notice and keep the form open.
  platform.trouble('findAfterSurveyByAfterId', 14, 2)
  await press(page, '上报')
  await press(page, '我知道了')
  // The survey was submitted, but the reply was lost. On the second tap, the app must find the submitted survey and report success.
  await press(page, '上报')
  await sees(page, '上报成功', '等待审核')
  expect(await text(page, '删除').count()).toBe(0)

  const reviewer = await phoneOf('guaranteeApproval', taskList)
  await openTask(reviewer, item.subjectName)
  await sees(reviewer, '周明')
  await press(reviewer, '审核')
  expect(await field(reviewer, '审查人').inputValue()).toBe(accountOf('guaranteeApproval').realName)
  await choose(reviewer, '风险等级', '预警')
  await reviewer.getByRole('button', { name: '审查日期 请选择' }).click()
  await press(reviewer, '确定')
  await fill(reviewer, { 审查人意见: '每月回访' })
  await press(reviewer, '提交')
  await sees(reviewer, '请选择审核结果')
  await press(reviewer, '同意', 'radio')
  platform.trouble('approveAfterSurvey', 'lost')
  await submit(reviewer)

  const [survey, ...others] = surveys.where({ loanId: loansOf(item)[0]!.loanId }).all
  // The surveyor comes from the account that made the survey, not from the name typed into the
  // form.
  expect(survey).toMatchObject({ afterState: '00', surveytype: 1, confirmRiskLevel: '预警', surveyUsername: accountOf('guaranteeFirst').realName })
  // Saving, submitting and approving each lost a reply, yet there must be just one survey with its
  // one picture.
  expect([others, filesOf(survey!.afterId).listList.length]).toEqual([[], 1])

  await page.reload()
  await press(page, '审核结束')
  await sees(page, '预警', accountOf('guaranteeApproval').realName)
})

it('after a lost reply, does not mistake an earlier draft survey for the new one', async ({ page, allowedErrors }) => {
  allowedErrors.push(/Failed to load resource|UNAVAILABLE/)
  const { loanId } = loansOf(seeded('disbursedByOtherBank').item)[0]!
  await signIn(page, 'guaranteeFirst', `${staffPages}/guarantee/detail?loanId=${loanId!.value}`)
  await press(page, '新建')
  await attach(page, '现场照片')
  await press(page, '保存')
  await sees(page, '保存成功', '等待上报')
  await press(page, '新建')
  await sees(page, '第2次保后')
  // This attempt stores nothing, but the loan already has an earlier draft. The app must not take
  // that draft as proof of success, so it only says that the save may have worked.
  platform.trouble('saveAfterSurvey', { http: 504 })
  await press(page, '保存')
  await sees(page, '可能已经成功')
  await press(page, '我知道了')
  await fillSurvey(page)
  platform.trouble('saveAfterSurvey', 'lost')
  await press(page, '保存')
  await sees(page, '保存成功')
  // The form is saved and about to close, so this tap must have no effect.
  await top(page).getByRole('button', { name: '请稍候' }).last().click()
  await sees(page, '等待上报')
  const drafts = surveys.where({ loanId }).all
  // The picture belongs to the first draft and the findings to the second, so mixing them up would
  // show here. The failed attempt must not add a third row.
  expect(drafts.map(draft => [draft.afterState, draft.entFinanceCondition, filesOf(draft.afterId).listList.length])).toEqual([['01', '', 1], ['01', '平稳', 0]])
})

// Each row holds the button tapped first, the one tapped second, the call that loses its reply,
// and the text expected at the end.
it.for([
  ['保存', '上报', 'saveAfterSurvey', '上报成功'],
  ['上报', '保存', 'sendAfterSurvey', '该调查已上报'],
] as const)('stores only one survey when the reply to "%s" is lost and the user then taps "%s"', async ([first, second, method, told], { page, allowedErrors }) => {
  allowedErrors.push(/Failed to load resource|UNAVAILABLE|暂时无法连接/)
  const { loanId } = loansOf(seeded('disbursedByOtherBank').item)[0]!
  await signIn(page, 'guaranteeFirst', `${staffPages}/guarantee/survey?status=01&loanId=${loanId!.value}`)
  await fillSurvey(page)
  // The app cannot look up the surveys of the loan either, so it stays unsure after the first tap
  // and has to settle the matter on the second.
  platform.trouble('findAfterSurveyByLoanId', 14, 2)
  platform.trouble(method, 'lost')
  await press(page, first)
  await sees(page, '可能已经成功')
  await press(page, '我知道了')
  await press(page, second)
  await press(page, '修改已保存的内容')
  await sees(page, told)
  // Both orders end with one submitted survey: a lost save is followed by the submission, and
  // saving does not turn a submitted survey back into a draft.
  expect(surveys.where({ loanId }).all.map(survey => survey.afterState)).toEqual(['02'])
})

it('shows no empty form when the service returns an empty draft', async ({ page }) => {
  const { loanId } = loansOf(seeded('disbursed').item)[0]!
  // The call succeeds but its answer holds no survey, which the page must treat as a record that
  // was not found.
  platform.answer(xyloanExtraService, { findAfterSurveyByAfterId: () => ({}) })
  await signIn(page, 'guaranteeFirst', `${staffPages}/guarantee/detail?loanId=${loanId!.value}`)
  await press(page, '等待上报')
  await sees(page, '未找到相关记录')
  expect(await text(page, '保存').count()).toBe(0)
})

it('sends the values of a draft back unchanged if the user edits nothing', async ({ page }) => {
  // Read as milliseconds, this is 04:13:20 UTC on 1 January 2000. A form that kept only the day
  // would send back a different value.
  const evening = { seconds: 946_700_000_000, nanos: 0 }
  const survey = { suggestRiskLevel: '可疑', surveyDate: evening, surveyUsername: '周 明', surveytype: 4, confirmRiskLevel: '可疑', surveyreviewdate: evening }
  platform.answer(xyloanExtraService, { findLoanInfoByLoanId: () => ({}), findAfterSurveyByAfterId: () => ({ survey }), saveAfterSurvey: () => ({}) })
  await signIn(page, 'guaranteeFirst', `${staffPages}/guarantee/survey?status=01&afterId=1&loanId=1`)
  await press(page, '保存')
  await sees(page, '保存成功')
  expect(platform.lastRequest(xyloanExtraService, 'saveAfterSurvey')).toMatchObject({ survey })
})

it('after a draft survey is deleted, gives its number to the next survey', async ({ page }) => {
  const { item } = seeded('disbursed')
  await signIn(page, 'guaranteeFirst', `${staffPages}/guarantee/manage`)
  await press(page, '筛选')
  await fill(page, { 项目名称: item.subjectName })
  await press(page, '查询')
  await field(page, '项目名称').waitFor({ state: 'hidden' })
  await press(page, '保后详情')
  await press(page, '删除')
  await sees(page, '删除成功', '暂无保后调查')
  await press(page, '新建')
  // The deleted draft was the only survey of the loan, so counting starts again at 首保 instead of
  // going on to the second.
  await sees(page, '建议分类', '首保')

  // After saving, the new list of surveys replaces the empty list in the browser history, so the user has to go back only once.
  await press(page, '保存')
  await sees(page, '保存成功', '等待上报')
  await press(page, '返回')
  await text(page, '等待上报').first().waitFor({ state: 'hidden' })
  await press(page, '保后详情')
  await sees(page, '等待上报')
  await press(page, '新建')
  await sees(page, '建议分类', '第2次保后')
})
