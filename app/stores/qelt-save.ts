import type { FarmerImageDto } from '@proto/zara'
import type { Chip, Conditions } from './land-search'
import { defineStore } from 'pinia'

/** What one screen hands to another. Each field keeps the last value handed on. */
export const useQeltSaveStore = defineStore('qeltSave', {
  state: () => ({
    /** The conditions of the land search, and how they are shown. */
    form: {} as Conditions,
    list: [] as Chip[],
    peopleList: [] as unknown[],
    gruopIds: [] as string[],
    farmerIds: [] as string[],
    gruopNames: [] as string[],
    farmerNames: [] as string[],
    rmImages: '',
    ryImages: '',
    /** Area code of the village whose photos the two lists hold; empty while they are not known. */
    imagesOf: '',
    partyerList: [] as FarmerImageDto.AsObject[],
    personDict: {} as Record<string, unknown>,
    address: {} as Record<string, unknown>,
    /** Where the app was installed from; "yyb" hides some entries. */
    channel: '',
  }),
  actions: {
    setForm(value: Conditions) { this.form = value },
    setList(value: Chip[]) { this.list = value },
    setPeopleList(value: unknown[]) { this.peopleList = value },
    setgruopIds(value: string[]) { this.gruopIds = value },
    setfarmerIds(value: string[]) { this.farmerIds = value },
    setgruopNames(value: string[]) { this.gruopNames = value },
    setfarmerNames(value: string[]) { this.farmerNames = value },
    setrmImage(value: string) { this.rmImages = value },
    setryImage(value: string) { this.ryImages = value },
    setImagesOf(value: string) { this.imagesOf = value },
    setryPartyer(value: FarmerImageDto.AsObject[]) { this.partyerList = value },
    setPersonDict(value: Record<string, unknown>) { this.personDict = value },
    setAddress(value: Record<string, unknown>) { this.address = value },
    setChannel(value: string) { this.channel = value },
  },
})
