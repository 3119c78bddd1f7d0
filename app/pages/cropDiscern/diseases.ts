import type { HttpError } from '@kit/http'
import { http } from '@kit/http'
import { messageOf } from '@kit/messages'
import { settings } from './settings'

/**
 * What the recognition service has found in a photo: the name of a disease or pest, or that the crop is healthy.
 * `score` is the certainty in percent.
 */
export interface Finding { result: string, score: string | number }

export interface Disease {
  diseaseName: string
  img?: string
  digest?: string
  /** Addresses of pictures, joined by ";". */
  samplePicture?: string
  incidenceTrend?: string
  reason?: string
  basicInformation?: string
  preventionMethod?: string
}

interface Recognition { status?: string | number, msg?: string, content?: Partial<Finding> & { msg?: string } }

/** Throws an error with a message for the user if the reply contains no result. */
export async function recognise(cropType: string, imgUrl: string): Promise<Finding> {
  const form = new URLSearchParams({ crop_id: cropType, image_url: imgUrl })
  const headers = { Authorization: `APPCODE ${settings.recognitionAppCode}` }
  const { status, msg, content } = await http
    .post<Recognition>(`${settings.recognitionHost}/api/senseApi`, form, { headers, quiet: true })
    .catch((error: HttpError) => {
      throw new Error(messageOf((error.body as Recognition | undefined)?.msg, '识别失败，请重试'))
    })
  if (String(status) !== '1')
    throw new Error(messageOf(msg, '识别失败，请重试'))
  if (content?.msg || !content?.result)
    throw new Error(`识别${messageOf(content?.msg, '失败，请重新拍摄')}`)
  return { result: content.result, score: content.score ?? '-' }
}

/**
 * Whether the recognition service has called the crop healthy. An empty result of `findDiseases` does not mean that:
 * the disease database lacks some pests.
 */
export const isHealthy = ({ result }: Finding) => /(?:^|[^不亚])健康$|无病虫害/.test(result)

export async function addRecord({ result, score }: Finding, image: string) {
  const record = { diseaseName: result, similarity: score, image }
  const { success } = await http.post(
    `${settings.diseaseHost}/disease_record/diseaseRecord/add`,
    record,
    { quiet: true },
  )
  if (!success)
    throw new Error('识别记录保存失败，请重试')
}

export async function findDiseases(diseaseName: string): Promise<Disease[]> {
  const { success, result } = await http.get(
    `${settings.diseaseHost}/disease_information/diseaseInformation/list`,
    { query: { diseaseName }, quiet: true },
  )
  if (!success)
    throw new Error('病害资料查询失败，请重试')
  return result?.records ?? []
}
