import { runBeforeApp, setSettings } from '../settings'

const people = [
  { name: '周明远', tel: '0990-1234501', address: '柳湾村党群服务中心一楼' },
  { name: '林秀兰', tel: '0990-1234502', address: '柳湾村卫生所' },
]

setSettings({ hotline: '0990-1234567' })

// This script adds a name, phone number and address to each of the two contacts from docs/settings.js. `setSettings`
// would replace their other fields too.
runBeforeApp(
  `${JSON.stringify(people)}.forEach((person, index) => Object.assign(window.qeltiaSettings.contacts[index], person))`,
)
