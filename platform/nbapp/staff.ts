/*
 * Lists the staff for subsidies in towns and villages and lets an auditor add to them. Both
 * handlers take the user's own area from `auditedArea` and stay within it.
 */
import { PersonManageRes } from '@proto/nbapp'
import { nbAppService } from '@proto/nbapp/service'
import { areaName, placeName, villages } from '../county'
import { people } from '../people'
import { serve } from '../serve'
import { table } from '../table'
import { auditedArea } from './access'

function placeOf(areaCode: string) {
  return { areaCode, areaName: areaName(areaCode), gxArea: placeName(areaCode) || areaName(areaCode) }
}

/**
 * Every fourth entry, from the first on, is for a town, whose code is the first nine digits of the
 * village code. Each village used here needs a person over 25, or the destructuring throws.
 */
const staff = table('subsidyStaff', PersonManageRes, () => villages.slice(0, 14).map(({ code }, index) => {
  const { realName, mobilePhone } = people.findLast(({ area, age }) => area === code && age > 25)!
  const place = index % 4 ? code : code.slice(0, 9)
  return {
    realName,
    phone: index === 2 ? '' : mobilePhone,
    ...placeOf(place),
    deptName: index % 4 ? '村民委员会' : '农业推广站',
  }
}))

export default serve(nbAppService, {
  personManage(req, { user }) {
    const areaCode = auditedArea(user)
    // `areaCode` follows the spread so that the user's own area replaces a requested one.
    const page = staff.page({ ...req, areaCode }, { areaCode: 'prefix' }, '-')
    return {
      ...page,
      pageCount: Math.ceil(page.recordCount / page.pageSize),
      areaCode,
      xzArea: areaName(areaCode),
      shName: user.realName,
    }
  },

  addSysPerson({ realName, gxArea, phone, deptName }, { user }) {
    const own = auditedArea(user)
    // The first test that fails supplies the message. It is returned as a normal result with
    // `isSuccess` false, not thrown.
    const refusal = ((!realName.trim() || !deptName.trim() || !/^1\d{10}$/.test(phone)) && '请填写完整的人员信息')
      || ((!areaName(gxArea) || !gxArea.startsWith(own)) && `管辖范围需在${areaName(own)}之内`)
      || (staff.all.some(member => member.phone === phone) && '该手机号已是审核人员')
    if (refusal)
      return { isSuccess: false, message: refusal }
    staff.add({ realName, phone, deptName, ...placeOf(gxArea) })
    return { isSuccess: true, message: '添加成功' }
  },
})
