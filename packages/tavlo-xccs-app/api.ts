import { http, HttpError } from '@kit/http'
import { storage } from '@kit/storage'
import { throwAsUnsent } from '@packages/tavlo-oauth-app/interceptors'
import { useUserStore } from '@packages/tavlo-oauth-app/stores/user'

/* The market's second back end: it speaks plain HTTP and JSON, not gRPC-Web. */

export interface Reply<Result = unknown> { success: boolean, message: string, result: Result }
export interface Variety { attributeId: string, attributeName: string }
export interface Spec {
  productSubId: string
  attributeValueName: string
  price: string
  measureUnit: string
  stock: string
  stockUnit: string
}
export interface TreeEntry { key: string, title: string }
export interface TreeLevel {
  dictCode: string
  pidField: string
  pidValue: string
  hasChildField?: string
  condition?: string
}

export const isSuccess = (reply: Reply) => reply.success

/** Returns the result in a reply, or throws the reply's message if the request was refused. */
export function resultOf<Result>({ success, message, result }: Reply<Result>) {
  if (!success)
    throw new Error(message)
  return result
}

/** The message of a reply that refuses the token. The back end has then done nothing. */
export const TOKEN_REFUSED = 'Token失效，请重新登录'

/**
 * Sends a request with the token that `pLogin` has returned, or else with the user's access token. If the back end
 * refuses the access token, renews it and sends the request once more.
 */
export async function sendWithToken<Result>(send: (headers: Record<string, string>) => Promise<Reply<Result>>) {
  const user = useUserStore()
  const ownToken = storage.get<string>('Access-Token')
  const token = ownToken || await user.accessToken().catch(throwAsUnsent)
  const reply = await send({ 'X-Access-Token': token })
  return reply.message === TOKEN_REFUSED && !ownToken
    ? send({ 'X-Access-Token': await user.accessToken(token).catch(throwAsUnsent) })
    : reply
}

/**
 * Some back ends refuse the token with the status 401 or 500. Returns their message as a reply, so that the token is
 * renewed then too.
 */
function refusalIn(error: HttpError) {
  const reply = error.body as Reply<never> | undefined
  if (reply?.message === TOKEN_REFUSED)
    return reply
  throw error
}

function post<Result>(name: string, argument: object) {
  return sendWithToken(headers =>
    http.post<Reply<Result>>(`/api/${name}`, argument, { headers, quiet: true }).catch(refusalIn),
  )
}

/** If the request fails, adds a function `again` to the error. `resendIfLost` calls it to send the request again. */
function write(name: string, argument: object): Promise<Reply> {
  return post(name, argument).catch((error) => {
    throw error instanceof HttpError ? Object.assign(error, { again: () => write(name, argument) }) : error
  })
}

export const api = {
  /**
   * `dictCode` consists of three names, joined by ",": the table, its column with the names and its column with the
   * codes. Example: "enum_area,area_name,area_thin_code".
   */
  loadTreeview: (dictCode: string, { key }: { key: string }) => post<string[]>('loadTreeview', { dictCode, key }),
  loadTreeData: (level: TreeLevel) => post<TreeEntry[]>('loadTreeData', level),
  ajaxGetDictItems: (dictCode: string) => post<{ value: string, text: string }[]>('ajaxGetDictItems', { dictCode }),
  reportInfo: (report: Record<string, string | undefined>) => write('reportInfo', report),
  pzList: (category: { productCategoryId: string }) => post<{ records: Variety[] }>('pzList', category),
  pzadd: (variety: { productCategoryId: string, attributeName: string }) => write('pzadd', variety),
  gglist: (variety: { attributeId: string }) => post<{ records: Spec[] }>('gglist', variety),
  ggadd: (spec: Omit<Spec, 'productSubId'> & { attributeId: string }) => write('ggadd', spec),
  ggedit: (spec: Spec) => write('ggedit', spec),
  ggdelete: (productSubId: string) => write('ggdelete', { productSubId }),
  pLogin: (loginUser: object) => post<{ token: string }>('pLogin', loginUser),
}
