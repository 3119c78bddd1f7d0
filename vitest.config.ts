import process from 'node:process'
import { defineConfig, mergeConfig } from 'vitest/config'
import vite from './vite.config.ts'

const inPhoneTime = { TZ: 'Asia/Shanghai' }

export default mergeConfig(vite, defineConfig({
  test: {
    projects: [
      {
        extends: true,
        test: {
          name: 'unit',
          include: ['{app,kit,packages,platform,proto,scripts}/**/*.test.ts'],
          environment: 'happy-dom',
          // Its controls bring their styles along, which Node alone cannot read.
          server: { deps: { inline: ['vant'] } },
          env: inPhoneTime,
        },
      },
      {
        extends: true,
        test: {
          name: 'browser',
          include: ['tests/**/*.test.ts'],
          environment: 'node',
          env: inPhoneTime,
          testTimeout: 60_000,
          hookTimeout: 60_000,
          // A busy build machine may miss a deadline once.
          retry: process.env.CI ? 1 : 0,
        },
      },
    ],
  },
}))
