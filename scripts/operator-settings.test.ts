/*
 * Calls faultsIn with plain objects, so no settings file is read.
 */
import { expect, it } from 'vitest'
import { faultsIn } from './operator-settings'

const filled = { baseUrl: 'https://api.example.org', oauthClientId: 'app', oauthClientSecret: 'secret' }

it('reports a server address that is missing or malformed', () => {
  expect(faultsIn({ ...filled, nbBaseUrl: 'https://example.org/subsidies' })).toEqual([])
  // An empty address skips the format check and counts only as missing, so each value gives
  // exactly one fault.
  for (const baseUrl of ['', 'api.example.org', 'http://api.example.org', 'https://api.example.org/'])
    expect(faultsIn({ ...filled, baseUrl })).toEqual([expect.stringContaining('baseUrl')])
  expect(faultsIn({ ...filled, httpBaseUrl: '/api' })).toEqual([expect.stringContaining('httpBaseUrl')])
})
