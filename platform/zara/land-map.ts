/*
 * Serves a small web page that draws parcels as an SVG map with a list of facts below. A request's
 * token gives the user, `parcelsOf` limits the parcels to that user's, `onMap` turns each into a
 * four-cornered outline around its position, and `drawing` scales the outlines into one picture.
 * The outlines are computed from the size alone, since a parcel stores just one point.
 */
import type { LandPresentationRes } from '@proto/zara/land-map'
import type { Parcel } from './land'
import { areaName, villages } from '../county'
import { Content, serveHttp } from '../http'
import { setSettings } from '../settings'
import { userFrom } from '../tokens'
import { areaOf, parcelsOf, plantingOf } from './land'

// The path must stay the same as that of the route below, because the app opens the map at this
// address.
setSettings(({ otherSite }) => ({ landMapUrl: `${otherSite}/land-map` }))

/** The length of one degree in metres, at the county's latitude. */
const DEGREE = { longitude: 90700, latitude: 111300 }
/** One mu in square metres. */
const MU = 666.67
/** The space around the parcels of a drawing, in metres. */
const MARGIN = 40

/** A parcel for the map. `coordinatePairs` are the "longitude,latitude" of its corners, separated by ";". */
function onMap(parcel: Parcel): LandPresentationRes.AsObject {
  // The shape below is 1.25 heights wide at the bottom and 1.35 at the top, so its area is 1.3
  // times the height squared. For 5 mu, 3333.35 / 1.3 is about 2564, which gives a height of about
  // 50.6 metres.
  const height = Math.sqrt(areaOf(parcel) * MU / 1.3)
  // The corners run south-west, south-east, north-east, north-west. `drawing` relies on the first
  // two being the southern edge.
  const corners = [[-0.65, -0.5], [0.6, -0.5], [0.7, 0.5], [-0.65, 0.5]].map(([east, north]) => [
    (Number(parcel.longitude!.value) + east! * height / DEGREE.longitude).toFixed(6),
    (Number(parcel.latitude!.value) + north! * height / DEGREE.latitude).toFixed(6),
  ])
  return {
    coordinateType: 'GCJ-02',
    coordinatePairs: corners.map(corner => corner.join(',')).join(';'),
    landlId: parcel.landlId!.value,
    landName: parcel.landName,
    realName: parcel.realName,
    landArea: parcel.landArea!.value,
    plantName: plantingOf(parcel)?.crop ?? '',
    regionName: areaName(parcel.area),
    landCode: parcel.landCode,
  }
}

/**
 * The position sets the colour: eight crops, 45 degrees apart, fill the colour circle. 小麦 is 0, 玉米
 * 45 and 中药材 315.
 */
const crops = ['小麦', '玉米', '马铃薯', '荞麦', '胡麻', '苹果', '蔬菜', '中药材']
/**
 * An empty crop means fallow land, which is drawn in grey.
 */
const colorOf = (crop: string) => crop ? `hsl(${crops.indexOf(crop) * 45} 60% 70%)` : '#ddd'
/**
 * Replaces markup characters by numeric references, such as `&#60;` for `<`, so that a name shows
 * up as it was written.
 */
const safe = (text: string) => text.replace(/[<>&"]/g, letter => `&#${letter.charCodeAt(0)};`)

/**
 * Needs at least one parcel, because the minimum of no points is infinite. The caller checks this.
 */
function drawing(parcels: LandPresentationRes.AsObject[]) {
  const outlines = parcels.map(({ coordinatePairs }) => coordinatePairs.split(';').map((pair) => {
    const [longitude, latitude] = pair.split(',').map(Number) as [number, number]
    // Converts degrees to metres. Latitude is negated because y grows downwards in SVG while
    // latitude grows northwards.
    return [longitude * DEGREE.longitude, -latitude * DEGREE.latitude] as [number, number]
  }))
  const points = outlines.flat()
  const [left, top] = [0, 1].map(axis => Math.min(...points.map(point => point[axis]!)) - MARGIN) as [number, number]
  // The margin counts on both sides: `left` and `top` already lie 40 metres outside, so the width
  // is the span plus 80.
  const [width, height] = [0, 1].map(axis =>
    Math.max(...points.map(point => point[axis]!)) + MARGIN - [left, top][axis]!,
  ) as [number, number]
  const shapes = parcels.map(({ landlId, landName, plantName }, index) => {
    const corners = outlines[index]!.map(([x, y]) => [Math.round(x - left), Math.round(y - top)])
    // Places the name in the middle of the southern edge, 26 units below it.
    const [[west, south], [east]] = corners as [[number, number], [number, number]]
    return `<a href="#${landlId}"><path d="M${corners.join('L')}Z" fill="${colorOf(plantName)}" stroke="#555"/><text x="${(west + east) / 2}" y="${south + 26}">${safe(landName)}</text></a>`
  })
  return `<svg viewBox="0 0 ${Math.round(width)} ${Math.round(height)}">${shapes.join('')}</svg>`
}

/**
 * Simulates the external site with the land map: it shows the user's own parcels (`type=personal`) or those of a
 * village in their area.
 */
export default serveHttp({
  'GET /outside/land-map': ({ query }) => {
    const user = userFrom(JSON.parse(query.token || '{}').accessToken)
    // For personal maps the list stays empty, so there are no village links and, unless the query
    // names one, no area.
    const places = query.type === 'personal' ? [] : villages.filter(({ code }) => code.startsWith(user.area))
    const area = query.area || places[0]?.code
    // Parcels without a longitude, such as the old records, are dropped before `onMap`, which
    // needs a position.
    const parcels = parcelsOf(user, area)
      .find({ idCard: query.idcard }, { idCard: 'equal' })
      .filter(({ longitude }) => longitude)
      .map(onMap)
    // Keeps the other query parameters, such as the token, and replaces just the area.
    const links = places.map(
      ({ code, name }) => `<a href="?${safe(String(new URLSearchParams({ ...query, area: code })))}">${name}</a>`,
    )
    // The `id` is the target of the link around the parcel's shape: a tap on the map jumps to this
    // paragraph and highlights it.
    const facts = parcels.map(parcel =>
      `<p id="${parcel.landlId}"><b>${safe(parcel.landName)}</b> ${parcel.landArea}亩 ${parcel.plantName}<br>${safe(parcel.realName)}，${parcel.regionName}</p>`,
    )
    return new Content(
      'text/html; charset=utf-8',
      `<!doctype html><meta name="viewport" content="width=device-width"><title>土地地图</title>
<style>body{margin:0;font:16px/1.6 sans-serif}nav{display:flex;overflow:auto}nav a{flex:none;padding:10px}
svg{display:block;width:100%;min-height:200px;background:#e3efd9;font-size:22px;text-anchor:middle}p{margin:0;padding:12px 16px;border-bottom:1px solid #ddd}p:target{background:#e5f1fd}</style>
<nav>${links.join('')}</nav>${parcels.length ? drawing(parcels) : '暂无地块'}${facts.join('')}`,
    )
  },
})
