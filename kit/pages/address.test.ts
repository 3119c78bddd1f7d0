/*
 * Checks how `resolveAddress` turns the text of a link into a route, parameters and a URL.
 * `parseUrl` then has to rebuild the same address from that URL. Private parameters are the
 * exception: they stay in `query` but not in `url`.
 */
import { expect, it } from 'vitest'
import { parseUrl, resolveAddress } from './address'

/**
 * For a path that starts with "./" or "../", the last segment is dropped first, so
 * "../profile/profile" lands in /pages/government. Surplus ".." steps stop at the root.
 */
const from = '/pages/government/noticeGid/noticeGid'

it.each([
  ['/pages/user/auth', '/pages/user/auth'],
  ['pages/user/auth?id=3', '/pages/user/auth'],
  ['packages/tavlo-ykt-app/views/user', '/packages/tavlo-ykt-app/views/user'],
  ['./leave/leave?id=', '/pages/government/noticeGid/leave/leave'],
  ['../profile/profile', '/pages/government/profile/profile'],
  ['../../../../../user', '/user'],
  ['/', '/'],
  ['', '/'],
])('resolves %j to the route %s', (to, route) => {
  expect(resolveAddress(to, {}, from).route).toBe(route)
})

it.each([
  ['?id=1&&reportState=2&type=', undefined, { id: '1', reportState: '2', type: '' }],
  ['?name=王 小明&rate=50%', undefined, { name: '王 小明', rate: '50%' }],
  ['?rate=100%25&formula=a+b=c&colour=#fff&more=?', undefined, { rate: '100%25', formula: 'a+b=c', colour: '#fff', more: '?' }],
  ['?id=1&type=2', { id: 3, on: false, none: undefined, gone: null, empty: '' }, { id: '3', type: '2', on: 'false', empty: '' }],
  ['', { url: 'https://a.cn/x?q=%E7%8E%8B&r=1#/top', obj: '{"名":"50% & +1"}' }, { url: 'https://a.cn/x?q=%E7%8E%8B&r=1#/top', obj: '{"名":"50% & +1"}' }],
])('merges the query of "/x%s" with %j, and reads the same values back from the URL', (text, query, expected) => {
  const address = resolveAddress(`/x${text}`, query)
  expect(address.query).toEqual(expected)
  // Link text is not decoded: "100%25" is written to the URL as "100%2525", so that decoding once
  // gives "100%25" back.
  expect(parseUrl(address.url)).toEqual(address)
  expect(new URL(`http://localhost/#${address.url}`).hash).toBe(`#${address.url}`)
})

it('keeps ID card and phone numbers out of the URL', () => {
  const address = resolveAddress('/x', { id: 1, idCard: '990121195001010018', oldphone: '13712345678' })
  expect(address).toMatchObject({ query: { id: '1', idCard: '990121195001010018', oldphone: '13712345678' }, url: '/x?id=1' })
})

it('parses a URL that was typed by hand, without encoding', () => {
  // `URLSearchParams` skips the empty pair between "&&" and keeps a "%" that starts no valid
  // escape.
  expect(parseUrl('/x?rate=50%&&name=王').query).toEqual({ rate: '50%', name: '王' })
})
