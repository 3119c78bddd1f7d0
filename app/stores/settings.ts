/*
 * Holds the app's titles, logo and package name as shared state, changed one key at a time.
 */
import { defineStore } from 'pinia'

export const useSettingsStore = defineStore('settings', {
  state: () => ({
    title: 'Tavlo App',
    shortTitle: '',
    logo: '',
    packageName: '',
  }),
  actions: {
    CHANGE_SETTING({ key, value }: { key: string, value: string }) {
      // Keys that the state does not declare are ignored without an error.
      if (Object.hasOwn(this.$state, key))
        this.$patch({ [key]: value })
    },
    changeSetting(setting: { key: string, value: string }) {
      this.CHANGE_SETTING(setting)
    },
  },
})
