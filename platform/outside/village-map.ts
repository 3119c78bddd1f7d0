/*
 * Draws a village's map from its facility counts and describes a route as plain text. Both pages
 * are reached through settings that point to the other site. The map places its marks with random
 * numbers seeded by the village's id, so it looks the same each time it is opened.
 */
import { areaName } from '../county'
import { Content, serveHttp } from '../http'
import { randomFrom } from '../random'
import { setSettings } from '../settings'
import { facilities } from '../zara/villages'

setSettings(({ otherSite }) => ({ routeSite: otherSite, villageMapHost: otherSite }))

/**
 * Name, colour and the field of the village's record that holds the count. The marks and the
 * legend both use this list, so a new row appears in both.
 */
const kinds = [
  ['公交站', '#0077eb', 'stationCount'],
  ['医疗点', '#d0201a', 'clinecCount'],
  ['银行网点', '#b35200', 'bankCount'],
  ['学校', '#6a3fb5', 'schoolCount'],
  ['文化站', '#b8336a', 'culturalCount'],
  ['公厕', '#008c95', 'wcCount'],
  ['垃圾点', '#4d5560', 'rubbishCount'],
  ['深井', '#0b3f78', 'wellCount'],
] as const

/** Simulates two external web pages: the map of a village's infrastructure, and the directions to a place. */
export default serveHttp({
  'GET /outside/navigation/carmap/*': ({ rest }) => {
    // Each end is a list separated by commas, and only its last part is shown:
    // "110.5,35.5,A&110.6,35.6,B" gives A → B.
    const [from, to] = rest.split('&').map(end => end.split(',').at(-1))
    return new Content('text/plain; charset=utf-8', `驾车路线：${from} → ${to}`)
  },

  'GET /outside/map': ({ query: { id = '' } }) => {
    const village = facilities.all.find(({ area }) => area === id)
    // The seed is the number in the last six characters of the id, or 0 if they are not a number.
    const random = randomFrom(Number(id.slice(-6)) || 0)
    const mark = (color: string) =>
      `<circle cx="${random.between(20, 340)}" cy="${random.between(40, 370)}" r="8" fill="${color}" stroke="#fff" stroke-width="2"/>`
    // An unknown village has no marks, and its legend shows zeros. Marks draw from one random
    // sequence, so a changed count also moves the marks of the kinds after it.
    const marks = kinds.flatMap(([, color, count]) => Array.from({ length: village?.[count] ?? 0 }, () => mark(color)))
    const legend = kinds.map(
      ([name, color, count]) => `<li><i style="background:${color}"></i>${name} ${village?.[count] ?? 0}</li>`,
    )
    return new Content(
      'text/html; charset=utf-8',
      `<!doctype html><html lang="zh"><meta name="viewport" content="width=device-width"><title>基础设施</title>
<style>body{margin:0;font:16px sans-serif}svg{display:block;width:100%;background:#e8efdc}ul{display:grid;grid-template-columns:1fr 1fr;gap:8px;margin:0;padding:12px;list-style:none}i{display:inline-block;width:14px;height:14px;margin-right:8px;border-radius:50%}</style>
<svg viewBox="0 0 360 390"><path d="M0 300Q120 260 180 330T360 290" fill="none" stroke="#a9d3fb" stroke-width="18"/><path d="M60 0Q90 200 200 220T330 440M0 120 360 180" fill="none" stroke="#fff" stroke-width="9"/>${marks.join('')}<text x="12" y="28" font-size="20">${areaName(id)}</text></svg>
<ul>${legend.join('')}</ul></html>`,
    )
  },
})
