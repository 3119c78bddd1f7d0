/*
 * Runs the phone functions with the native plugins, the list sheet and the map service replaced,
 * and checks the results and the URLs they open. The GPS point and the map replies are set again
 * before each test, and a test overrides what it needs. Code that loads a plugin by `import()`
 * gets the same fakes. Stubbing the global `Capacitor` makes `platform()` answer "android";
 * without it, the tests take the browser's path.
 */
import { AppLauncher } from '@capacitor/app-launcher'
import { Geolocation } from '@capacitor/geolocation'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { readOf } from '../forms/choices'
import { http } from '../http'
import { chooseOne } from '../messages/choose-one'
import { stack } from '../pages/pages'
import { searchPlaces } from './addresses'
import { addressToGeocode, call, configureDevice, currentPosition, getLocation, openMap, openUrl, toGcj02 } from './index'

vi.mock('@capacitor/geolocation', () => ({ Geolocation: { getCurrentPosition: vi.fn(), checkPermissions: vi.fn() } }))
vi.mock('@capacitor/app-launcher', () => ({ AppLauncher: { canOpenUrl: vi.fn(), openUrl: vi.fn() } }))
vi.mock('../messages/choose-one')

/** The same point in GPS coordinates (WGS-84) and in those of Chinese maps (GCJ-02). */
const satellite = { latitude: 39.915, longitude: 116.404, altitude: 44 }
const here = { latitude: 39.916404, longitude: 116.410244 }
const addressReply = {
  status: '1',
  regeocode: {
    formatted_address: '某市某区一号路3号',
    addressComponent: { province: '某市', city: [], district: '某区', streetNumber: { street: '一号路', number: '3号' } },
    pois: [],
  },
}
const placeReply = { geocodes: [{ location: '115.5,41.25' }] }

beforeEach(() => {
  vi.spyOn(console, 'log').mockReturnValue()
  vi.spyOn(console, 'error').mockReturnValue()
  vi.mocked(Geolocation.getCurrentPosition).mockResolvedValue({ coords: satellite } as any)
  // The path `/v3/geocode/geo` does not contain "regeo", so a search for coordinates gets
  // `placeReply`.
  vi.spyOn(http, 'get').mockImplementation(async url => url.includes('regeo') ? addressReply : placeReply)
  // `configureDevice` merges into shared settings, so this also undoes the empty `mapService` of
  // the first test.
  configureDevice({ mapService: 'https://maps.test', mapKey: 'key', routeSite: 'https://route.test' })
})

afterEach(() => {
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
})

it('sends the position nowhere if no map service is configured', async () => {
  configureDevice({ mapService: '' })
  // `mapUrl` throws before a request is made. `currentPosition` catches that and leaves out the
  // address, while `addressToGeocode` passes it on.
  expect(await currentPosition({ address: true })).toMatchObject({ ...here, address: undefined })
  await expect(addressToGeocode('key', '柳湾村')).rejects.toThrow()
  expect(http.get).not.toHaveBeenCalled()
})

it('converts GPS coordinates to those of Chinese maps', () => {
  expect(toGcj02(satellite)).toEqual({ latitude: expect.closeTo(here.latitude, 5), longitude: expect.closeTo(here.longitude, 5) })
  expect(toGcj02({ latitude: 31.1774276, longitude: 121.5272106 })).toEqual({ latitude: 31.17530398364597, longitude: 121.531541859215 })
  expect(toGcj02({ latitude: 48.85, longitude: 2.35 })).toEqual({ latitude: 48.85, longitude: 2.35 })
})

it.each([
  ['柳湾村', [], '某省某市某县柳湾村'],
  ['柳湾村', '城关街道', '某省某市某县城关街道柳湾村'],
  ['供销社', '人民路12号', '某省某市某县人民路12号'],
])('finds the whole address of %s if the map service returns only %j', async (name, address, wanted) => {
  vi.mocked(http.get).mockResolvedValue({ status: '1', pois: [{ name, address, location: '115.5,41.25', pname: '某省', cityname: '某市', adname: '某县' }] })
  expect((await searchPlaces(name))[0]!.address).toBe(wanted)
})

it('returns the position with its address, or only the position if the map service fails', async () => {
  // The reply has an empty list as the city, and the province's name is expected in its place.
  expect(await currentPosition({ address: true })).toMatchObject({ ...here, altitude: 44, address: { city: '某市', district: '某区', poiName: '' } })
  vi.mocked(http.get).mockRejectedValue(new Error('断网'))
  expect(await currentPosition({ address: true })).toMatchObject(here)
})

it.each([
  [1, 'refused'],
  ['OS-PLUG-GLOC-0003', 'refused'],
  [2, 'unavailable'],
  ['OS-PLUG-GLOC-0007', 'unavailable'],
  [3, 'notFound'],
  ['OS-PLUG-GLOC-0010', 'notFound'],
  ['OS-PLUG-GLOC-0010', 'unavailable', 'location is off'],
])('turns the error code %s of the position service into the reason "%s" %s', async (code, reason, isOff = '') => {
  vi.mocked(Geolocation.getCurrentPosition).mockRejectedValue({ code })
  // After a timeout code, `currentPosition` calls `checkPermissions` to learn whether the location
  // is switched off. The code 0007 here says so, which turns "notFound" into "unavailable".
  vi.mocked(Geolocation.checkPermissions).mockImplementation(async () => {
    if (isOff)
      throw Object.assign(new Error('off'), { code: 'OS-PLUG-GLOC-0007' })
    return { location: 'granted', coarseLocation: 'granted' }
  })
  await expect(currentPosition()).rejects.toMatchObject({ reason })
})

it('returns the position, or the distance to a given place', async () => {
  expect(await getLocation({})).toMatchObject(here)
  expect(await getLocation(here)).toBe('0m')
  // 0.001° of latitude is 1113 decimetres, which is below 10000 and stays in metres. Ten times as
  // much is 11132, written as 1.1 km.
  expect(await getLocation({ ...here, latitude: here.latitude + 0.001 })).toBe('111.3m')
  expect(await getLocation({ ...here, latitude: here.latitude + 0.01 })).toBe('1.1km')
  // The missing longitude becomes NaN, `distanceText` returns "", and `getLocation` throws.
  await expect(getLocation({ latitude: 1 })).rejects.toThrow('计算错误')
})

it('finds the coordinates of an address', async () => {
  expect(await addressToGeocode('key', '某村')).toEqual({ jd: '115.5', wd: '41.25' })
  // An empty reply, an empty list and an infocode beginning with "30" all count as an unknown
  // address, hence code 300.
  for (const reply of [{}, { geocodes: [] }, { status: '0', infocode: '30001' }]) {
    vi.mocked(http.get).mockResolvedValueOnce(reply)
    await expect(addressToGeocode('key', '某村')).rejects.toMatchObject({ code: 300 })
  }
  // Here the service refused the call, so the error has no code and can't be mistaken for an
  // unknown address.
  for (const infocode of ['10003', '40000']) {
    vi.mocked(http.get).mockResolvedValueOnce({ status: '0', infocode })
    await expect(addressToGeocode('key', '某村')).rejects.not.toHaveProperty('code')
  }
})

it('opens the route in the phone\'s map app, with each value in the URL encoded once', async () => {
  vi.stubGlobal('Capacitor', { getPlatform: () => 'android' })
  // Just one app is found, so `openMap` takes it without asking. Android looks it up by package
  // name, not by scheme.
  vi.mocked(AppLauncher.canOpenUrl).mockImplementation(async ({ url }) => ({ value: url === 'com.autonavi.minimap' }))
  vi.mocked(AppLauncher.openUrl).mockResolvedValue({ completed: true })
  await openMap({ address: ' 一村&二村 100%店 ' })
  const { url } = vi.mocked(AppLauncher.openUrl).mock.calls[0]![0]
  // `searchParams` decodes once: a value encoded twice would keep its percent codes, and a bare &
  // would cut off the name after 一村.
  expect(Object.fromEntries(new URL(url).searchParams)).toMatchObject({
    sname: '某区一号路3号',
    dname: '一村&二村 100%店',
    slat: String(here.latitude),
    dlat: '41.25',
    dlon: '115.5',
  })
})

it('lets the user pick one of several map apps, and keeps the list of apps open until the destination is found', async () => {
  vi.stubGlobal('Capacitor', { getPlatform: () => 'android' })
  vi.mocked(AppLauncher.canOpenUrl).mockResolvedValue({ value: true })
  vi.mocked(AppLauncher.openUrl).mockClear().mockResolvedValue({ completed: true })
  // The sheet gets the geocoding as `prepare`. Nothing is requested before it runs, and `openMap`
  // reuses the place afterwards.
  vi.mocked(chooseOne).mockImplementation(async (apps, _, prepare) => {
    expect(http.get).not.toHaveBeenCalled()
    await prepare!()
    expect(http.get).toHaveBeenCalledOnce()
    return readOf(apps).data![1]
  })
  await openMap({ address: '一村' })
  expect(vi.mocked(AppLauncher.openUrl).mock.calls[0]![0].url).toMatch(/^qqmap:.*tocoord=41\.25,115\.5/)
})

it('does not show the list of map apps if the user leaves the page before the list is ready', async () => {
  vi.stubGlobal('Capacitor', { getPlatform: () => 'android' })
  // The top page changes while the apps are still being checked. All three count as installed, so
  // the list would open if `openMap` did not ask `hasLeft` first.
  vi.mocked(AppLauncher.canOpenUrl).mockImplementation(async () => {
    stack.top.value = {} as NonNullable<typeof stack.top.value>
    return { value: true }
  })
  vi.mocked(chooseOne).mockClear()
  await openMap({ address: '一村' })
  expect(chooseOne).not.toHaveBeenCalled()
})

it.each([
  ['0999-1234567 / 139 0000 0000', 'tel:13900000000'],
  ['139 0000 0000', 'tel:13900000000'],
  ['0999-1234567 13900000000', 'tel:13900000000'],
  ['0999-1234567转8001', 'tel:0999-1234567,8001'],
  ['0999-1234567-8001', 'tel:0999-1234567,8001'],
  ['(0999)1234567', 'tel:09991234567'],
  ['+86 10 88881234', 'tel:+861088881234'],
  ['0999-1234567（9:00-12:00、14:00-18:00）', 'tel:0999-1234567'],
  ['24小时热线：+86 139-0000-0000 9:00-18:00', 'tel:+86139-0000-0000'],
])('a call to "%s" opens the URL %s', async (phone, url) => {
  vi.stubGlobal('Capacitor', { getPlatform: () => 'android' })
  vi.mocked(AppLauncher.openUrl).mockClear().mockResolvedValue({ completed: true })
  // `call` opens the sheet for several numbers, and the second is picked. A row with one number
  // would get undefined here and open nothing, so such rows also show that the user is not asked.
  vi.mocked(chooseOne).mockImplementation(async numbers => readOf(numbers).data![1])
  await call(phone)
  expect(vi.mocked(AppLauncher.openUrl).mock.calls).toEqual([[{ url }]])
})

it('shows the route on a website if the phone has no map app', async () => {
  // This object stands for the opened window; with null, `openUrl` would go on to
  // `location.assign`.
  const open = vi.spyOn(window, 'open').mockReturnValue({} as Window)
  await openMap({ address: '一村', latitude: 41, longitude: 115 })
  // The website takes longitude before latitude. The destination's coordinates are given, so no
  // geocoding is needed.
  expect(decodeURIComponent(open.mock.calls[0]![0] as string))
    .toBe(`https://route.test/navigation/carmap/saddr=${here.longitude},${here.latitude},某区一号路3号&daddr=115,41,一村`)
})

it('does not open URLs that would run code, or texts that are no URL', async () => {
  const open = vi.spyOn(window, 'open')
  // The scheme is compared in lower case. The last two texts have no scheme and fail for that
  // reason.
  for (const url of ['javascript:alert(1)', 'JavaScript:alert(1)', 'data:text/html,x', '', 'no address'])
    expect(await openUrl(url)).toBe(false)
  expect(open).not.toHaveBeenCalled()
})
