import { defineStore } from 'pinia'

/** The loan that the loan pages are at. */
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
