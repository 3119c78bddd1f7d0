import type { Goods } from '../goods'
import { storage } from '@kit/storage'
import { defineStore } from 'pinia'

/** The user's search texts, the newest first. */
export const searchHistory = (): string[] => storage.get('selectHistoryList') || []

/** The shared state of the market's pages. */
export const useQarnSaveStore = defineStore('qarnSave', {
  state: () => ({
    scrollTop: 0,
    product: null as Goods | null,
    sellNum: 0,
  }),
  actions: {
    setScrollTop(value: number) {
      this.scrollTop = value
    },
    setProduct(value: Goods) {
      this.product = value
    },
    setSellNum(value: number) {
      this.sellNum = value
    },
    /** Adds a text to the search history. Without an argument, clears the history. */
    setSelectHistoryList(text?: string) {
      if (text === undefined)
        storage.set('selectHistoryList', [])
      else if (text.trim())
        storage.set('selectHistoryList', [...new Set([text, ...searchHistory()])].slice(0, 20))
    },
  },
})
