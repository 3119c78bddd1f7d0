/*
 * Takes a photo from upload to diagnosis and then to a stored record. The app signs in for an
 * upload token, uploads the photo, and passes the returned address to the recognition, which looks
 * the picture up in `files`. The disease name it replies with can be searched in `information`.
 * Apart from the sign-in, the handlers are wrapped by `moody`, so that each service can be made to
 * fail.
 */
import { drawnPicture, files, storePicture } from '../files'
import { Content, serveHttp } from '../http'
import { freshId } from '../ids'
import { randomFrom } from '../random'
import { onReset } from '../reset'
import { setSettings } from '../settings'
import { table } from '../table'
import { formOf, moody } from './moods'

/* Simulates three services: plant disease recognition, the archive of disease records, and the upload of photos. */

const appCode = 'development'
const mediaLoginUser = { username: 'qeltia', password: 'development' }

setSettings(({ site }) => ({
  recognitionHost: `${site}/outside/recognition`,
  recognitionAppCode: appCode,
  diseaseHost: `${site}/outside/diseases`,
  staticDomainURL: `${site}/outside/media/upload`,
  mediaLoginUrl: `${site}/outside/media/login`,
  mediaLoginUser,
}))

const found = (result: string, score: number) => ({ status: '1', msg: '成功', content: { result, score } })

/**
 * The recognition's reply for each crop id: a disease, a request for a better photo, or an error. The photo
 * makes no difference.
 */
const answers: Record<string, object> = {
  // `information` below has no entry for this disease, because the real database lacks some diseases too.
  1: found('柑橘黄龙病', 81.2),
  2: { status: '1', msg: '成功', content: { msg: '不到杂草，请靠近后重新拍摄' } },
  123: found('苹果苦痘病', 92.46),
  127: found('葡萄霜霉病', 88.1),
  131: found('小麦条锈病', 95.03),
  132: found('稻瘟病', 76.5),
  143: { status: '0', msg: '该类别暂时无法识别' },
}

/**
 * Returns the address of a drawn leaf. The sum of the title's character codes is the seed, so one
 * title gives the same spots at each start, while the "1", "2" and "3" at the end of the sample
 * titles give three different leaves.
 */
function spottedLeaf(title: string, color: string) {
  const { between } = randomFrom([...title].reduce((sum, letter) => sum + letter.codePointAt(0)!, 0))
  const spot = () =>
    `<circle cx="${between(200, 400)}" cy="${between(140, 260)}" r="${between(5, 14)}" fill="${color}" stroke="#e3d86a" stroke-width="3"/>`
  // The spots are chosen before `draw` exists, so drawing the picture again does not move them.
  const spots = Array.from({ length: 16 }, spot)
  const draw = () => `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 600 400"><path fill="#e4f1d6" d="M0 0h600v400H0z"/>
<path fill="#4d9e47" d="M90 240Q200 10 540 150 360 420 90 240z"/><path fill="none" stroke="#2f6f33" stroke-width="7" d="M30 262Q300 190 520 154"/>${spots.join('')}</svg>`
  return `/outside/pictures/${drawnPicture(title, draw)}`
}

/**
 * Each row becomes a record in the order of the names destructured below. `samplePicture` holds
 * three addresses in one string, separated by semicolons.
 */
const information = [
  ['苹果苦痘病', '#6b3f1d', '果面出现稍凹陷的褐色圆斑，皮下果肉干缩、味苦。', '果实缺钙；氮肥过多、修剪过重时加重。', '增施有机肥，控制氮肥；落花后喷施钙肥。'],
  ['葡萄霜霉病', '#d8d2a8', '叶面有淡黄色多角形病斑，叶背生白色霜状霉层。', '低温多雨、园内通风不良时易流行。', '清除病叶，及时排水整枝；发病初期按农技人员指导用药。'],
  ['小麦条锈病', '#e8a317', '叶片上有鲜黄色孢子堆，沿叶脉排列成行。', '病菌随气流传播，春季多雨时易流行。', '选用抗病品种，药剂拌种；发现病株及时防治。'],
  ['稻瘟病', '#8a5a3c', '叶片上有梭形病斑，中央灰白、边缘褐色。', '连续阴雨、偏施氮肥时易发病。', '选用抗病品种，合理施肥，浅水勤灌。'],
].map(([diseaseName, color, incidenceTrend, reason, preventionMethod]) => ({
  diseaseName,
  img: spottedLeaf(diseaseName!, color!),
  samplePicture: [1, 2, 3].map(view => spottedLeaf(`${diseaseName} ${view}`, color!)).join(';'),
  digest: '本地常见，早发现、早防治可以避免减产。',
  basicInformation: `${diseaseName}在各产区都有发生，严重时影响产量和品质。${incidenceTrend}`,
  incidenceTrend,
  reason,
  preventionMethod,
}))

export const diseaseRecords = table<{
  id: string
  diseaseName: string
  similarity: number
  image: string
}>('disease records')

/**
 * Tokens have no expiry time here. A reset drops them all, and the next upload with an old token
 * then gets `signedOut`.
 */
const uploadTokens = new Set<string>()
onReset(() => uploadTokens.clear())

/**
 * Used both for an unknown token and as the upload's simulated refusal, so the app sees the same
 * reply in both cases.
 */
const signedOut = new Content('application/json', '{"message":"Token失效，请重新登录"}', 500)
/**
 * The fault is looked up at each call. During a refusal the handler does not run, so no record is
 * added.
 */
const ofDiseases = moody('diseases', { success: false, message: '操作失败' })

export default serveHttp({
  'POST /outside/media/login': async ({ body }) => {
    const { username, password } = JSON.parse(String(await body()))
    if (username !== mediaLoginUser.username || password !== mediaLoginUser.password)
      return { success: false, message: '用户名或密码错误' }
    const token = freshId()
    uploadTokens.add(token)
    return { success: true, result: { token } }
  },

  'POST /outside/media/upload': moody('upload', signedOut)(async ({ headers, body }) => {
    // `Response` serves as the multipart parser. It needs the request's own content type, because
    // that header holds the boundary between the parts.
    const form = await new Response(new Uint8Array(await body()), {
      headers: { 'content-type': headers['content-type'] ?? '' },
    }).formData()
    if (!headers['x-access-token'])
      return { success: false, message: '请先登录' }
    // A missing token gets a plain failure above, whereas one that is no longer known gets the
    // reply that asks for a new sign-in.
    if (!uploadTokens.has(String(headers['x-access-token'])))
      return signedOut
    const file = form.get('file') as File
    const { fileId } = storePicture(new Uint8Array(await file.arrayBuffer()), file.name)
    return { success: true, message: `http://${headers.host}/outside/pictures/${fileId}` }
  }),

  'POST /outside/recognition/api/senseApi': moody('recognition', { status: '0', msg: '今日识别次数已用完' })(async (call) => {
    const form = await formOf(call)
    if (call.headers.authorization !== `APPCODE ${appCode}`)
      return { status: '0', msg: '未授权' }
    // The last path segment is the file id: the upload returns an address ending in
    // `/outside/pictures/` and the id. A photo that is not in `files` counts as one that cannot be
    // downloaded.
    if (!files.peek(form.image_url?.split('/').at(-1)))
      return { status: '0', msg: '图片无法下载' }
    return answers[form.crop_id!] ?? { status: '0', msg: '不支持该作物' }
  }),

  'POST /outside/diseases/disease_record/diseaseRecord/add': ofDiseases(async ({ body }) => {
    // The new id comes after the spread, so it replaces any id that the app sends.
    diseaseRecords.add({ ...JSON.parse(String(await body())), id: freshId() })
    return { success: true }
  }),

  'GET /outside/diseases/disease_information/diseaseInformation/list': ofDiseases(({ query: { diseaseName = '' } }) =>
    ({ success: true, result: { records: information.filter(record => record.diseaseName!.includes(diseaseName)) } })),
})
