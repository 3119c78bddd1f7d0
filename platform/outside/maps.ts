import { areaName, COUNTY, placeName, positionOf, villages } from '../county'
import { serveHttp } from '../http'
import { setSettings } from '../settings'

setSettings(({ site }) => ({ mapHost: `${site}/outside/amap`, mapKey: 'development' }))

const pname = areaName(COUNTY.slice(0, 2))
const cityname = areaName(COUNTY.slice(0, 4))
const adname = areaName(COUNTY)

/** The places that the map knows: the office of each village. */
const places = villages.map(({ code, name }) => {
  const { longitude, latitude } = positionOf(code)
  return {
    id: code,
    name: `${name}村委会`,
    address: placeName(code).replace(adname, ''),
    location: `${longitude},${latitude}`,
    pname,
    cityname,
    adname,
  }
})

/** Returns the places with their distance in metres from a position ("110.5,35.5"), the nearest first. */
function nearest(location = '') {
  const [longitude, latitude] = location.split(',').map(Number) as [number, number]
  return places.map((place) => {
    const [east, north] = place.location.split(',').map(Number) as [number, number]
    return {
      ...place,
      distance: String(Math.round(Math.hypot((east - longitude) * 90700, (north - latitude) * 111300))),
    }
  }).sort((a, b) => Number(a.distance) - Number(b.distance))
}

/**
 * Returns two places for each office: its village and the office itself. A village has no street: its `address` is
 * `[]`, as in the real service.
 */
function found(offices: typeof places) {
  const pois = offices.flatMap(office => [{ ...office, name: office.name.replace('村委会', ''), address: [] }, office])
  return { status: '1', info: 'OK', count: String(pois.length), pois: pois.slice(0, 20) }
}

/** Simulates the AMap web service. */
export default serveHttp({
  'GET /outside/amap/v3/geocode/geo': ({ query: { address = '' } }) => {
    const { location } = (places.find(place => address.includes(place.address))
      ?? places.find(place => address.includes(place.name.replace('村委会', '')))
      ?? places[0])!
    return {
      status: '1',
      info: 'OK',
      count: '1',
      geocodes: [{ formatted_address: address, province: pname, city: cityname, district: adname, location }],
    }
  },
  'GET /outside/amap/v3/geocode/regeo': ({ query: { location } }) => {
    const [place, ...others] = nearest(location)
    return {
      status: '1',
      info: 'OK',
      regeocode: {
        formatted_address: pname + cityname + adname + place!.address,
        addressComponent: {
          province: pname,
          city: cityname,
          district: adname,
          adcode: COUNTY,
          township: areaName(place!.id.slice(0, 9)),
          streetNumber: { street: [], number: [] },
        },
        pois: [place, ...others.slice(0, 9)],
      },
    }
  },
  'GET /outside/amap/v3/place/around': ({ query: { location } }) => found(nearest(location)),
  'GET /outside/amap/v3/place/text': ({ query: { keywords = '' } }) =>
    found(places.filter(({ name, address }) => (address + name).includes(keywords))),
})
