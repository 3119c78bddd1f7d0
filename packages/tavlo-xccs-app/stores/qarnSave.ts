import { defineStore } from 'pinia'

/** What one market page hands to another. */
export const useQarnSaveStore = defineStore('qarnSave', {
  state: () => ({
    scrollTop: 0,
    product: null as unknown,
    sellNum: 0,
  }),
  actions: {
    setScrollTop(value: number) {
      this.scrollTop = value
    },
    setProduct(value: unknown) {
      this.product = value
    },
    setSellNum(value: number) {
      this.sellNum = value
    },
  },
})
