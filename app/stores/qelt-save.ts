import type { CountryPartyCommitteeDto, LandDetailDto } from '@proto/zara'
import { defineStore } from 'pinia'

/** What one screen hands to another. Each field keeps the last value handed on. */
export const useQeltSaveStore = defineStore('qeltSave', {
  state: () => ({
    form: {} as Record<string, unknown>,
    list: [] as LandDetailDto.AsObject[],
    peopleList: [] as unknown[],
    gruopIds: [] as string[],
    farmerIds: [] as string[],
    gruopNames: [] as string[],
    farmerNames: [] as string[],
    rmImages: '',
    ryImages: '',
    partyerList: [] as CountryPartyCommitteeDto.AsObject[],
    personDict: {} as Record<string, unknown>,
    address: {} as Record<string, unknown>,
    /** Where the app was installed from; "yyb" hides some entries. */
    channel: '',
  }),
  actions: {
    setForm(value: Record<string, unknown>) { this.form = value },
    setList(value: LandDetailDto.AsObject[]) { this.list = value },
    setPeopleList(value: unknown[]) { this.peopleList = value },
    setgruopIds(value: string[]) { this.gruopIds = value },
    setfarmerIds(value: string[]) { this.farmerIds = value },
    setgruopNames(value: string[]) { this.gruopNames = value },
    setfarmerNames(value: string[]) { this.farmerNames = value },
    setrmImage(value: string) { this.rmImages = value },
    setryImage(value: string) { this.ryImages = value },
    setryPartyer(value: CountryPartyCommitteeDto.AsObject[]) { this.partyerList = value },
    setPersonDict(value: Record<string, unknown>) { this.personDict = value },
    setAddress(value: Record<string, unknown>) { this.address = value },
    setChannel(value: string) { this.channel = value },
  },
})
