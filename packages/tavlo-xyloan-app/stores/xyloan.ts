import { defineStore } from 'pinia'

/** The ids of the loan that the loan pages currently show. */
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
