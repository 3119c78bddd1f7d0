/*
 * Checks the conversion of a loan application in both directions. `load` builds the form's
 * application from a partly filled stored record, and `sent` turns it into a request and returns
 * the fields as a receiver would decode them. Most tests load a record, change at most a few
 * answers and compare the result.
 */
import type { Given } from '@proto/runtime'
import { XyItemBaseInfo, XyItemBaseInfoDto } from '@proto/xyloan/application'
import { expect, it } from 'vitest'
import { papersOf, toApplication, toBaseInfo } from './application-form'

const load = (stored: Given<XyItemBaseInfoDto.AsObject>) => toApplication(XyItemBaseInfoDto.from(stored).toObject())

function sent(application: ReturnType<typeof load>, ids = { itemId: '', subjectId: '' }) {
  // The trip through the binary format shows what is really transmitted. A message field that was
  // never set comes back as undefined, whereas an empty one comes back with its default values.
  return XyItemBaseInfo.deserializeBinary(toBaseInfo(application, ids).serializeBinary()).toObject()
}

it('sends empty ids, not missing ones, with a new application', () => {
  const { xyItem, xySubject, files } = sent(toApplication())
  expect([xyItem!.itemId, xyItem!.userId, xySubject!.subjectId, files]).toEqual([{ value: '' }, { value: '' }, { value: '' }, { listList: [] }])
})

// The form shows the 5700 yuan as 0.57万元, and the request must have 5700 again. For both purposes,
// `loanUse` has to appear as `otherLoanUse` in the form and return to its own field.
it.each([['04', '修羊圈'], ['07', '购买农机']])('sends an unchanged application back as it was stored, with the purpose %s (%s)', (loanUseId, loanUse) => {
  const xyItem = { applySubject: '个人', applyAmount: { value: '5700' }, lifeTime: 18, loanUseId, loanUse, haveLoan: '否', loanBank: 'b1', userId: { value: 'u1' } }
  const xySubject = { subjectName: '王春生', peopleMaritalStatus: '离异', peopleSpouseIdNo: '1', peopleHaveBusinessLicense: true }
  const listList = [{ fileId: { value: 'f1' }, fileCategory: 'IFTC_09_IFTC_09', fileUrl: 'a.jpg', fileName: 'a' }]
  const application = load({ xyItem, xySubject, files: { listList } })
  expect(application.request.values).toMatchObject({ applyAmount: '0.57', otherLoanUse: loanUse })
  expect(sent(application, { itemId: 'i1', subjectId: 's1' })).toMatchObject({ xyItem, xySubject, files: { listList } })
})

it('does not send what was typed for a person if the applicant is now a company', () => {
  const application = load({ xyItem: { applySubject: '个人', haveLoan: '是' }, xySubject: { subjectName: '王春生', peopleIdNo: '990121198503121234' } })
  // Only the kind of applicant and the name are replaced. The loaded `haveLoan` and identity
  // number are not cleared by the test, so `toBaseInfo` has to leave them out.
  application.request.values.applySubject = '企业'
  application.group.values.subjectName = '青禾公司'
  expect(sent(application)).toMatchObject({ xyItem: { haveLoan: '' }, xySubject: { subjectName: '青禾公司', peopleIdNo: '' } })
})

it('hides a document that is not required, unless it has pictures', () => {
  const application = load({ xyItem: { applySubject: '企业' }, files: { listList: [{ fileCategory: 'IFTC_00_IFTC_04' }] } })
  expect(papersOf(application).map(kind => kind.text)).toContain('未婚证明')
  // Removing the picture is enough to hide the document, because `papersOf` is called again and
  // looks at the current files.
  application.files = []
  expect(papersOf(application).map(kind => kind.text)).not.toContain('未婚证明')
})
