/*
 * Serves a single page, whose address it registers as `flowerSeaUrl` when the module loads, with a
 * picture from `drawScene` above the name of the park and one paragraph for each pair of months
 * and flowers in `seasons`.
 */
import { Content, serveHttp } from '../http'
import { setSettings } from '../settings'
import { drawScene } from '../travel/scenes'

setSettings(({ otherSite }) => ({ flowerSeaUrl: `${otherSite}/flower-sea` }))

const seasons = [['三月至四月', '油菜花、郁金香'], ['五月至六月', '芍药、月季'], ['七月至八月', '向日葵、薰衣草'], ['九月至十月', '格桑花、菊花']]

/** Simulates the external web page of the flower park. */
export default serveHttp({
  'GET /outside/flower-sea': () =>
    new Content(
      'text/html; charset=utf-8',
      `<!doctype html><html lang="zh"><meta name="viewport" content="width=device-width"><title>青禾花海</title>
<style>body{margin:0;font:16px/1.6 sans-serif}h1,p{margin:12px 16px}</style>${drawScene('flowers', '青禾花海')}
<h1>青禾花海</h1>${seasons.map(([months, flowers]) => `<p><b>${months}</b> ${flowers}</p>`).join('')}</html>`,
    ),
})
