import { runBeforeApp, setSettings } from '../settings'

const people = [
  { name: '周明远', tel: '0990-1234501', address: '柳湾村党群服务中心一楼' },
  { name: '林秀兰', tel: '0990-1234502', address: '柳湾村卫生所' },
]

setSettings({ hotline: '0990-1234567' })

// Fill in name, phone number and address of the two contacts in docs/settings.js. `setSettings` would replace their other fields too.
runBeforeApp(`${JSON.stringify(people)}.forEach((person, index) => Object.assign(window.qeltiaSettings.contacts[index], person))`)
