import { absentMember } from '@platform/plague/seed-people'
import { plagueService } from '@proto/plague/service'
import { expect, field, fill, it, platform, press, sees, signIn, text, top } from '../app'
import { centre, fillTrip, reported, rows } from './steps'

it('takes an empty reply for no success', async ({ page }) => {
  platform.answer(plagueService, { saveYqSuperviseReport: () => ({}) })
  await signIn(page, 'test4', `${reported}/supervisionReport`)
  await fill(page, { 描述问题: '有人聚餐' })
  await press(page, '上报')
  await sees(page, '操作失败')
  expect(await text(page, '上报成功').count()).toBe(0)
})

it('keeps the trips when the service cannot take a return report', async ({ page, allowedErrors }) => {
  allowedErrors.push(/INTERNAL/)
  await signIn(page, 'test4', `${reported}/returnReport`)
  await press(page, absentMember.realName, 'checkbox')
  await fillTrip(page, 0, '放假', [[['Harlu省'], '无', '无']])
  platform.trouble('addReportMessage', 13)
  await press(page, '上报')
  await sees(page, '填报数据有问题，请联系管理员')
  expect(await field(page, '回村事由').inputValue()).toBe('放假')
})

it('lists the people although the kinds of people cannot be had', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE|暂时无法连接/)
  platform.trouble('findEnumsList', 14)
  await signIn(page, 'test3', `${centre}/clockList`)
  await rows(page).first().getByText('常住人口').waitFor()
})

it.for([
  [`${reported}/returnDetail?id=x`, '目的地'],
  [`${reported}/awayDetail?id=x`, '离村事由'],
  [`${centre}/keyPeople/peopleDetail?id=x`, '监测原因'],
  [`${centre}/specialMenu/punchDetail?id=x`, '9.详细地址'],
  [`${centre}/keyPeople/keyPeople`, '(未知)'],
  [`${centre}/clockList`, '(未知)'],
  [`${centre}/townCenter`, '暂无数据'],
  ['/pages/epidemic/vaccination/vaccinationReport?id=x&type=&notice=1', '备注'],
])('%s shows a record of which every field is missing', async ([route, words], { page }) => {
  const nothing = () => ({})
  const oneEmptyRow = () => ({ resultsList: [{}], recordCount: 1 })
  platform.answer(plagueService, {
    findYqReportLogById: nothing,
    findYqPersonById: nothing,
    findYqClockById: nothing,
    findYqInoculationById: nothing,
    findTownDto: nothing,
    findYqPersonPage: oneEmptyRow,
    findYqNoClockpage: oneEmptyRow,
  })
  await signIn(page, 'test3', route)
  await sees(page, words!)
  expect(await top(page).textContent()).not.toMatch(/undefined|NaN|1970/)
})
