import { randomBytes } from 'node:crypto'
import { now } from './clock'
import { Failure } from './failure'
import { options } from './options'
import { table } from './table'
import { accounts, userOf } from './users'

const MONTH = 30 * 24 * 60 * 60 * 1000

interface Token {
  value: string
  use: 'access' | 'refresh'
  userId: string
  end: number
}

const tokens = table<Token>('tokens')

function issueOne(use: Token['use'], userId: string, lifetime: number) {
  return tokens.add({ value: randomBytes(32).toString('base64url'), use, userId, end: now() + lifetime }).value
}

function holderOf(value: string, use: Token['use']) {
  const token = tokens.peek(value)
  const account = token?.use === use && token.end > now() ? accounts.peek(token.userId) : undefined
  if (!account)
    throw new Failure(16, '登录已过期，请重新登录')
  return account
}

/** Signs a user in. Returns the reply that all sign-in methods share. */
export function issueToken(userId: string) {
  const account = accounts.get(userId)
  account.lastLoginDate = now()
  return {
    accessToken: issueOne('access', userId, options.tokenLifetime * 1000),
    refreshToken: issueOne('refresh', userId, MONTH),
    expiresIn: options.tokenLifetime,
    scope: 'app',
    hasPw: account.password ? 1 : 0,
  }
}

/** Returns a new token for a refresh token, which stays valid: two windows of the app may share it. */
export const renewToken = (refreshToken: string) => issueToken(holderOf(refreshToken, 'refresh').userId)

/** Returns the user to whom the token in an "Authorization" header belongs. */
export const userFrom = (authorization = '') => userOf(holderOf(authorization.replace(/^Bearer /i, ''), 'access'))
