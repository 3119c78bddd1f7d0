import { defineStore } from 'pinia'

/**
 * Passes ids from one loan page to the next: those of the loan application (`itemId`), its applicant (`subjectId`) and
 * a payment of the guarantee fee (`payId`).
 */
export const useXyloanStore = defineStore('xyloan', {
  state: () => ({
    subjectId: '',
    itemId: '',
    payId: '',
  }),
  actions: {
    setSubjectId(value: string) {
      this.subjectId = value
    },
    setItemId(value: string) {
      this.itemId = value
    },
    setPayId(value: string) {
      this.payId = value
    },
  },
})
