import type { FarmerImageDto } from '@proto/zara'
import type { Chip, Conditions } from './land-search'
import { defineStore } from 'pinia'

/** Values that several pages share. They stay when a page closes, until they are overwritten or the app restarts. */
export const useQeltSaveStore = defineStore('qeltSave', {
  state: () => ({
    /** `form` has the conditions of the land search, `list` the chips that show them. */
    form: {} as Conditions,
    list: [] as Chip[],
    peopleList: [] as unknown[],
    gruopIds: [] as string[],
    farmerIds: [] as string[],
    gruopNames: [] as string[],
    farmerNames: [] as string[],
    rmImages: '',
    ryImages: '',
    /** The area code of the village whose photos are in `rmImages` and `ryImages`. Empty until they are loaded. */
    imagesOf: '',
    partyerList: [] as FarmerImageDto.AsObject[],
    personDict: {} as Record<string, unknown>,
    address: {} as Record<string, unknown>,
    /** The app store that this build is for. For "yyb" (应用宝), some menu entries and tiles are hidden. */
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
