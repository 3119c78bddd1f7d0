import type { Area } from '../../scripts/areas'

const pages = '/packages/tavlo-xyloan-app/pages'

/** The pages in the folder `review`, except for `guide`, which is for applicants and belongs to the area `loan`. */
const reviews = ['matter', 'review', 'startComment', 'comment', 'taskpool', 'iouList', 'repaymentRecord', 'checkPremium', 'repayment', 'confirmation', 'loans', 'uploadProof', 'removeGuarantee', 'projectQuery', 'projectDtl']

export default {
  routes: [`${pages}/index/other`, `${pages}/guarantee`, ...reviews.map(name => `${pages}/review/${name}`)],
  folders: ['packages/tavlo-xyloan-app/pages/review', 'packages/tavlo-xyloan-app/pages/staff', 'platform/xyloan'],
  linksTo: ['loan'],
  as: 'guaranteeFirst',
} satisfies Area
