/*
 * Answers the app's plain HTTP calls. Each entry of `operations` becomes a POST route that parses
 * the JSON body, finds the user by the token and hands both to the entry; `answering` turns the
 * result or a refusal into the reply. Varieties and their specs live in two tables here. A spec
 * has no owner of its own, so access to it is decided through its variety.
 */
import type { HttpCall } from '../http'
import type { User } from '../users'
import { areaName, areasBelow, COUNTY } from '../county'
import { goodsCategories } from '../dict/dictionary'
import { allowIf, Failure } from '../failure'
import { storePicture } from '../files'
import { Content, serveHttp } from '../http'
import { freshId, stableId } from '../ids'
import { setSettings } from '../settings'
import { table } from '../table'
import { renewToken, userFrom } from '../tokens'
import { accountOf, accounts } from '../users'
import { dictionary } from '../zara/dictionary'
import { fileReport } from './people'
import { goods, nameOf } from './records'
import { Refusal, refuse } from './refusal'

setSettings(({ site }) => ({ apiUrl: `${site}/`, shareThumbnail: `${site}/static/logo.png` }))

interface Variety { attributeId: string, attributeName: string, productCategoryId: string, userId: string }
interface Spec {
  productSubId: string
  attributeId: string
  attributeValueName: string
  price: string
  measureUnit: string
  stock: string
  stockUnit: string
}
type Fields = Record<string, string>

/**
 * Both tables use this id, which ties the initial specs to the initial variety.
 */
const fuji = stableId('variety', '红富士')
const varieties = table<Variety>('varieties', () => [
  {
    attributeId: fuji,
    attributeName: '红富士',
    productCategoryId: goodsCategories.find(kind => kind.dictName === '苹果')!.dictId,
    userId: accountOf('test4').userId,
  },
])
const specs = table<Spec>(
  'specs',
  [
    ['大果', '6.8', '300'],
    ['中果', '5.2', '500'],
  ].map(([attributeValueName, price, stock]) => ({
    productSubId: stableId('spec', attributeValueName!),
    attributeId: fuji,
    attributeValueName,
    price,
    measureUnit: '斤',
    stock,
    stockUnit: '斤',
  })),
)

/**
 * Returns the id it was given, so that a caller can check ownership and use the id in one
 * expression, as `gglist` does in its filter.
 */
function ownVariety(attributeId: string, user: User) {
  allowIf(varieties.get(attributeId).userId === user.userId)
  return attributeId
}

function ownSpec(productSubId: string, user: User) {
  ownVariety(specs.get(productSubId).attributeId, user)
  return specs.get(productSubId)
}

/**
 * A price is empty or has digits with at most two decimals: '' and '6.8' pass, '6.805' and '.5' do
 * not. Missing fields become empty text, so an edit that leaves out the price clears it.
 */
function specFields({ attributeValueName = '', price = '', measureUnit = '', stock = '', stockUnit = '' }: Fields) {
  if (!attributeValueName.trim())
    refuse('请输入规格名称')
  if (!/^(?:\d+(?:\.\d{1,2})?)?$/.test(price) || !/^\d*$/.test(stock))
    refuse('单价和库存应为数字')
  return { attributeValueName, price, measureUnit, stock, stockUnit }
}

/**
 * A call without the header is looked up with an empty token. Whatever `userFrom` throws becomes a
 * refusal, so the app gets a normal reply with a message.
 */
function caller({ headers }: HttpCall) {
  try {
    return userFrom(String(headers['x-access-token'] ?? ''))
  }
  catch {
    refuse('Token失效，请重新登录')
  }
}

/**
 * Wraps a handler: adds `success` and `message` to its reply. If the call is refused, the reply has `success: false`
 * and the reason as `message`.
 */
function answering(work: (call: HttpCall) => Promise<{ message?: string, result?: unknown }>) {
  // The reply is spread last, so its own `message` replaces the default one. The upload route
  // relies on this.
  return (call: HttpCall) => work(call).then(reply => ({ success: true, message: '操作成功', ...reply }), (error) => {
    if (error instanceof Refusal || error instanceof Failure)
      return { success: false, message: error.message }
    throw error
  })
}

const argument = async ({ body }: HttpCall): Promise<Fields> => JSON.parse(String(await body()))

const operations: Record<string, (fields: Fields, user: User) => unknown> = {
  // The requests `loadTreeview` and `loadTreeData` name a table. Always return areas, because the app asks only for
  // the table of areas.
  loadTreeview: ({ key }) => [areaName(key!)].filter(Boolean),
  loadTreeData: ({ pidValue }) => areasBelow(pidValue || COUNTY).map(({ code, name }) => ({ key: code, title: name })),
  ajaxGetDictItems: ({ dictCode }) =>
    dictionary(dictCode!).map(entry => ({ value: entry.dictCode, text: entry.dictName })),
  reportInfo: ({ productUserId, reason = '', auditStatus }, user) =>
    fileReport(user, productUserId!, reason, auditStatus).informId,
  pzList: ({ productCategoryId }, { userId }) => ({ records: varieties.where({ productCategoryId, userId }).all }),
  // `refuse` throws, so a blank name ends the call before a row is added.
  pzadd: ({ productCategoryId, attributeName = '' }, { userId }) =>
    varieties.add({
      attributeId: freshId(),
      attributeName: attributeName.trim() || refuse('请输入品种名称'),
      productCategoryId,
      userId,
    }),
  gglist: ({ attributeId }, user) => ({ records: specs.where({ attributeId: ownVariety(attributeId!, user) }).all }),
  ggadd: (spec, user) =>
    specs.add({ productSubId: freshId(), attributeId: ownVariety(spec.attributeId!, user), ...specFields(spec) }),
  // The ownership check and the field check both run before `Object.assign`, so a refused edit
  // leaves the stored row as it was. The ids stay, because `specFields` returns neither of them.
  ggedit: (spec, user) => Object.assign(ownSpec(spec.productSubId!, user), specFields(spec)),
  ggdelete: ({ productSubId }, user) => specs.delete(ownSpec(productSubId!, user).productSubId),
}

export default serveHttp({
  ...Object.fromEntries(Object.entries(operations).map(([name, operate]) =>
    [`POST /api/${name}`, answering(async call => ({ result: operate(await argument(call), caller(call)) }))])),

  // A link shared on WeChat opens this address. It forwards to the page of the product or the seller in the app.
  'GET /xccs/xccsProductInfo/queryById': ({ query: { id = '' } }) => {
    // An id that matches no goods is taken as the id of a seller.
    const page = goods.peek(id)
      ? `goodDetail/goodDetail?id=${id}`
      : `storeHome/storeHome?${new URLSearchParams({ id, userName: nameOf(accounts.get(id)) })}`
    return new Content(
      'text/html',
      `<meta http-equiv="refresh" content="0;url=/#/packages/tavlo-xccs-app/pages/ruralMarket/${page}">`,
    )
  },

  'POST /api/pLogin': answering(async call => ({
    result: { token: renewToken((await argument(call)).refreshToken ?? '').accessToken },
  })),

  'POST /api/upload': answering(async (call) => {
    const body = new Uint8Array(await call.body())
    // Called only for its refusal when the token is not valid; the user is not needed.
    caller(call)
    const headers = { 'content-type': call.headers['content-type'] ?? '' }
    // `Response` does the multipart parsing. It needs the original content type, because that
    // header holds the boundary between the parts.
    const form = await new Response(body, { headers }).formData()
    const file = form.get('file') as File
    return { message: storePicture(new Uint8Array(await file.arrayBuffer()), file.name).fileId }
  }),
})
