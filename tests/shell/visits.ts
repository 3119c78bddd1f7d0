import type { Visits } from '../visits'

export default {
  '/views/webview': { query: () => ({ url: '/hybrid/html/policy.html' }) },
} satisfies Visits
