/*
 * Checks which sites may receive the token, and that values put into the map's address come out of
 * it unchanged.
 */
import { expect, it } from 'vitest'
import { isSafeSite, mapAddress } from './map-address'

// `localhost.example.org` fails because the whole host name must match; an address without a
// scheme fails because `new URL` throws.
it.each([
  ['https://map.example.org/land', true],
  ['http://localhost:5173/outside/land-map', true],
  ['http://map.example.org', false],
  ['http://localhost.example.org', false],
  ['//map.example.org', false],
  ['', false],
])('allows sending the token to "%s": %s', (site, isSafe) => {
  expect(isSafeSite(site)).toBe(isSafe)
})

it('escapes the token and the identity number, so that they cannot add parameters to the address', () => {
  const token = { accessToken: 'a&type=b#c', expiresIn: 7200 }
  // `searchParams` decodes the values, so equality proves the round trip.
  const query = (idCard?: string) => Object.fromEntries(new URL(mapAddress('https://map.example.org/?v=2', token, idCard)).searchParams)
  expect(query()).toEqual({ v: '2', token: JSON.stringify(token) })
  expect(query('1&x=2')).toEqual({ v: '2', token: JSON.stringify(token), idcard: '1&x=2', type: 'personal' })
})
