// The settings of one deployment. This is the template: the first build copies it to settings.js in the project's folder.
// Edit them there: each build copies that file into dist.
// To change them on the server without a new build, copy it over the one beside index.html; users get it when they reload the app.
// Everybody who opens the app can read this file.
window.qeltiaSettings = {
  // The platform's API: an https address without a slash at the end, for example 'https://api.example.org'.
  baseUrl: '',
  // Back ends of the farm subsidies and of the one-card payments; empty: the platform's own address.
  nbBaseUrl: '',
  yktBaseUrl: '',
  // The plain-HTTP back end; empty: the platform's own address.
  httpBaseUrl: '',

  // The county whose app this is, its city and its province.
  provinceName: 'Harlu省',
  cityName: 'Mirran市',
  countyName: 'Wenlo县',
  // The area code of the province, of 2 digits: the subsidy cockpit and most area pickers start there.
  provinceCode: '',
  // The line below the subsidy ranking that says who interprets its reward rule.
  rewardRuleFooter: '',
  // The units in which the farm subsidies' back end returns its figures.
  // Money in the cockpit's totals and in its table by area: '元' or '万元'.
  totalMoneyUnit: '元',
  // Land in the same totals and table: '亩' or '万亩'.
  totalAreaUnit: '亩',
  // The money due and paid: '元' or '万元'.
  payoutMoneyUnit: '元',
  // Where the one-card profile page uploads a portrait; empty: it is not uploaded.
  portraitUploadUrl: '',
  // The area code of the county, of 6 digits: land figures are those of its pilot villages, and the subsidy home shows its publicities.
  countyCode: '',
  // The village that the village pages show to a user without an area: its code, of 12 digits, and its name.
  defaultVillage: { code: '', name: '' },
  // The area code of the village, of 12 digits, whose page lists the people of special concern; empty: none.
  keyCareVillageCode: '',
  // The address of the picture with the QR code that invites to the groups of the default village.
  inviteCode: '',

  // The client credential of the sign-in service.
  oauthClientId: '',
  oauthClientSecret: '',

  // Privacy policy and user agreement; empty: the documents shipped with the app.
  // A relative path such as './policy.html' names a file of the app's own site: put it into public/, as each build makes dist anew.
  policy: '',
  agreement: '',
  // The number behind "客服热线".
  hotline: '',
  // For the two documents: the operator's full name, its postal address, and the place where the agreement counts as signed.
  operator: '',
  address: '',
  signingPlace: '',
  // The picture of a user without a portrait.
  portrait: './static/image/portrait.svg',
  // People who help villagers: cards at the end of the home screen. Fill in name, tel and address, or remove a card.
  contacts: [
    {
      head: '法律援助',
      headRight: '',
      name: '',
      post: '律师',
      tel: '',
      address: '',
      list: ['解答法律咨询', '代写法律文书', '调解邻里和家庭纠纷', '土地承包、劳务合同审查', '协助申请法律援助'],
    },
    {
      head: '卫生服务',
      headRight: '卫生所',
      name: '',
      post: '医生',
      tel: '',
      address: '',
      list: ['常见病、多发病诊治', '预防接种', '慢性病随访', '老年人健康体检', '工作时间：周一至周日 8:00-18:00'],
    },
  ],

  // Guaranteed loans: the contacts in the guide (the two banks and the guarantee company), each { name, tel }.
  loanContacts: [],
  // The places that the loan forms offer as addresses: counties by city, cities by province, such as
  // { Harlu省: { Mirran市: ['Wenlo县'] } }. Empty: the app's own county.
  loanRegions: {},

  // WeChat: the app's id, and the id of the official account (公众号) by which users sign in when they open the app in WeChat.
  // This account needs the app's domain as 网页授权域名. Its menu must open the app's address with "?code=0&state=0" at the end:
  // only then does the app ask WeChat who the user is. At the plain address users sign in with their phone number.
  // Use this address for the menu alone, not in articles, messages or QR codes: opened there, WeChat may ask twice, or again and again.
  wxAppId: '',
  wxH5Id: '',
  // For packages with a wxAppId: the universal link that is registered with WeChat for the iPhone.
  wxUniversalLink: '',

  // The store that this package is offered in. 'yyb' hides the epidemic area and the village news.
  channel: '',

  // Place names and geocoding: the service's address and key. Without them users must type each address in full.
  mapHost: '',
  mapKey: '',
  // The web page that shows a route where no map app is installed. The web app always needs it.
  routeSite: '',
  // The address below which the icons of the map apps lie, with a slash at its end.
  imgHost: '',
  // Tencent Maps' developer key, and the name under which this app opens AMap.
  tencentMapKey: '',
  amapSource: 'qeltia',
  // The site whose page "/map" shows a village's infrastructure.
  villageMapHost: '',

  // The QWeather service's address and key; empty: land management shows no weather.
  weatherHost: '',
  weatherKey: '',
  // The land map's web site, an https address. The app passes the user's token and identity number to it, and on iPhones the site can do
  // in the app whatever the user may do. So it must be your own, without advertisements or other foreign content.
  landMapUrl: '',
  // The name of the village whose usual rent the land market quotes.
  referenceVillage: '',

  // Epidemic prevention: the health code's mini program in Alipay, the itinerary code's in WeChat, and three public web pages.
  healthCodeAppId: '',
  itineraryCodeId: '',
  riskAreaUrl: '',
  travelPolicyUrl: '',
  patientTrajectoryUrl: '',

  // The market. A shared link is this address, with a slash at its end, followed by "xccs/xccsProductInfo/queryById?id=…".
  // WeChat shows the picture beside it: a small one, 200 px wide, because WeChat refuses more than 64 KB.
  apiUrl: '',
  shareThumbnail: '',
  // Where pictures of trace records are uploaded; empty: "/api/upload" of the plain-HTTP back end.
  mediaUploadUrl: '',
  // A geocoding key for the market alone; empty: mapKey.
  marketMapKey: '',

  // Rural travel: the flower sea's web page, without a query, and the id of the site that sells tickets for the small train.
  flowerSeaUrl: '',
  smallTrainSiteId: '',

  // The passwords, keys and codes of the next three blocks can be read by every user, like all of this file.
  // A proxy of your own can keep them secret: leave them empty here, enter the proxy's addresses, and let it add them.
  // But the proxy cannot tell who is calling, because the app sends these services nothing about the user. Anybody who knows its
  // address can use what it forwards, and so watch the cameras and switch the devices. Forward only what everybody may do.

  // The greenhouse: its id on the plain-HTTP back end (such as '990121_0013_01'), and the device platform's WebSocket and account.
  // The app calls the back end by GET /greenhouse/getmonitorData, …/getControllist and …/getCarmeraList, each with ?layerid=.
  greenhouseLayerId: '',
  deviceSocketUrl: '',
  deviceUserId: '',
  devicePassword: '',

  // Live video: the cloud's address and credential. The stream must be HLS (2) in H.264 (0), or phones cannot play it.
  videoHost: '',
  videoAppKey: '',
  videoAppSecret: '',
  videoProtocol: 2,
  videoSupportH265: 0,
  // The camera of the page "我的设备".
  myCamera: { deviceSerial: '', channelNo: 1 },

  // Pest recognition: the service and its AppCode; the back end of disease records.
  recognitionHost: '',
  recognitionAppCode: '',
  diseaseHost: '',
  // The address for uploading its photos; the address for signing in to that back end, and the record that the app sends there.
  staticDomainURL: '',
  mediaLoginUrl: '',
  mediaLoginUser: {},

  // RSA public key, the Base64 text of a DER-encoded SubjectPublicKeyInfo.
  rsaPublicKey: '',
}
