/*
 * Answers a news search with made-up headlines and serves the web pages that the results and the
 * settings link to. Loading the module registers the addresses of these pages as settings. The
 * search derives each result's link from `riskAreaUrl`, and the page route uses the number in that
 * link to find the same headline again.
 */
import { DAY, now } from '../clock'
import { Content, serveHttp } from '../http'
import { setSettings, settingsFor } from '../settings'

setSettings(({ otherSite }) => ({
  healthCodeAppId: 'development-health-code',
  itineraryCodeId: 'development-itinerary-code',
  riskAreaUrl: `${otherSite}/epidemic/risk-areas`,
  travelPolicyUrl: `${otherSite}/epidemic/travel-policy`,
  patientTrajectoryUrl: `${otherSite}/epidemic/trajectories`,
}))

const topics = ['今日无新增本土病例', '开展加强针接种便民服务', '发布节假日返乡提示', '调整发热门诊就诊流程', '组织农村地区防疫物资下乡']
const places = ['Wenlo县', 'Mirran市', 'Tarvin县', 'Selva市', 'Harlu省']
/**
 * The place shifts by one after five headlines, so all 25 combinations differ: index 0 joins topic
 * 0 to place 0, and index 5 joins topic 0 to place 1.
 */
const headlines = Array.from(
  { length: 25 },
  (_, index) => places[(index + Math.floor(index / 5)) % 5]! + topics[index % 5]!,
)

const pages: Record<string, string[]> = {
  'risk-areas': ['疫情风险区域', '高风险区：Selva市Dorin县湖滨镇芦苇村。', '中风险区：Norva市城区。', '其余地区为低风险区。'],
  'travel-policy': ['各地出行政策', '省内出行：凭健康码绿码通行。', '省外返乡：请提前向村里报备，抵达后做好健康监测。'],
  'trajectories': ['患者活动轨迹', '病例一：8:10 乘湖滨镇至Dorin县班车，10:30 到县农贸市场。', '行程有交集的人员请及时向村里报告。'],
}

function webPage([title, ...paragraphs]: string[]) {
  return new Content(
    'text/html; charset=utf-8',
    `<!doctype html><html lang="zh"><meta name="viewport" content="width=device-width"><title>${title}</title>
<body style="margin:16px;font:17px/1.6 sans-serif"><h2>${title}</h2>${paragraphs.map(text => `<p>${text}</p>`).join('')}</html>`,
  )
}

/** Simulates an external search for news about the epidemic, and public web pages about it. */
export default serveHttp({
  'GET /epidemic': ({ headers }) => {
    const site = String(settingsFor(headers.host ?? '').riskAreaUrl)
    // Results lie eight hours apart, with times as strings of seconds. The relative link replaces
    // the last path segment, `risk-areas`, with `news`, which has no entry in `pages` and so shows
    // the headline.
    const items = headlines.map((eventDescription, index) => ({
      eventDescription,
      eventTime: String(Math.floor((now() - (index + 1) * DAY / 3) / 1000)),
      eventUrl: new URL(`news?from=search&no=${index}#text`, site).href,
      siteName: index % 2 ? 'Harlu日报' : 'Wenlo县融媒体中心',
    }))
    return { Result: [{ items_v2: [{ aladdin_res: { DisplayData: { result: { items } } } }] }] }
  },

  'GET /outside/epidemic/*': ({ rest, query }) =>
    webPage(pages[rest] ?? [headlines[Number(query.no)] ?? '页面不存在', '请广大群众戴口罩、勤洗手、常通风，出现发热等症状及时就医。']),
})
