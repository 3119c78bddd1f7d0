import type { Visits } from '../visits'

export default {
  // The other pages are opened from the user centre. The user centre itself is opened from the home screen.
  '/pages/user/user': { from: '/pages/index' },
  // The app tries again by itself until it gets the dictionaries.
  '/pages/user/userDetail': { mayFailSilently: ['findDictionary'] },
  '/views/webview': { query: () => ({ url: '/hybrid/html/policy.html' }) },
} satisfies Visits
