// Simulates services that a phone has but a browser lacks. Parameters in the app's address switch them on:
// "/?sim=13812345678" inserts a SIM card with this number, "/?wechat=anything" adds a WeChat account with this name,
// "/?alipay=anything" installs Alipay.
// "/?sim=none" is a phone without a SIM card, "/?wechat=fail" a WeChat that does not respond.
{
  const given = new URLSearchParams(location.search)
  /** Reads a parameter and stores it for this browser tab, because the app removes the parameters from its address. */
  const setting = (name) => {
    // A parameter in the address replaces the stored value. Without one, the tab keeps its earlier
    // value, or `null` if there was none.
    if (given.has(name))
      sessionStorage.setItem(name, given.get(name))
    return sessionStorage.getItem(name)
  }
  const sim = setting('sim')
  const account = setting('wechat')

  // Sets `properties` directly on the DOM element, which is why callers pass `textContent` and
  // `onclick` rather than attributes. The children are appended last, since setting `textContent`
  // afterwards would remove them.
  const element = (tag, style, properties = {}, ...children) => {
    const made = Object.assign(document.createElement(tag), properties)
    made.style.cssText = style
    made.append(...children)
    return made
  }
  // `pay` and `authorize` make their own variants by replacing text in these styles. If `3000`
  // here or `#0077eb` in `main` changes, those replacements silently stop working.
  const screen = 'position:fixed;inset:0;z-index:3000;display:flex;flex-direction:column;align-items:center;justify-content:center;gap:20px;padding:24px;background:#fff;text-align:center'
  const main = 'width:100%;height:52px;border-radius:10px;background:#0077eb;color:#fff;font-size:19px'
  const other = 'min-height:48px;padding:0 16px;color:#0077eb;font-size:17px'
  const show = view => document.querySelector('#app').appendChild(view)

  // The screen shown by the sign-in, the payment or the authorisation. They share it so that a
  // later step can remove it; `otherApp` keeps its own.
  let view
  const oneTap = {
    async preLogin() {
      if (sim === 'none')
        throw new Error('没有检测到SIM卡')
    },
    // Settles when a button is tapped but leaves the screen in place, so the caller has to call
    // `close`. A second call first removes the earlier screen. The number is shown masked:
    // 13812345678 becomes 138****5678.
    login: ({ logo, button, privacy }) => new Promise((resolve, reject) => {
      view?.remove()
      view = show(element(
        'section',
        screen,
        {},
        element('img', 'width:80px', { src: logo, alt: '' }),
        element('strong', 'font-size:28px', { textContent: sim.replace(/^(\d{3})\d{4}/, '$1****') }),
        element('button', main, {
          textContent: button,
          // `openid` carries the full number, which `getPhoneNumber` later sends to the server for
          // confirmation.
          onclick: () => resolve({ access_token: 'development', openid: sim }),
        }),
        element('button', other, { textContent: '其他登录方式', onclick: () => reject(new Error('用户取消登录')) }),
        element(
          'p',
          '',
          {},
          '登录即同意',
          ...privacy.map(({ title, url }) =>
            element('a', '', { textContent: `《${title}》`, href: url, target: '_blank' }),
          ),
        ),
      ))
    }),
    close: () => view?.remove(),
    async getPhoneNumber(proof) {
      const reply = await fetch('/outside/phone/getPhoneNumber', { method: 'POST', body: JSON.stringify(proof) })
      const record = await reply.json()
      // The server's message is put in `errMsg` as well as in `message`, so a caller can read
      // either.
      if (!reply.ok)
        throw Object.assign(new Error(record.message), { errMsg: record.message })
      return record
    },
  }

  /** Covers the app with the screen of another app, until the user comes back. */
  const otherApp = (name, detail) => {
    // The button can refer to `app` although it is created first, because its handler runs only
    // after the assignment.
    const app = show(element(
      'section',
      screen,
      {},
      element('strong', 'font-size:22px', { textContent: name }),
      element('p', 'word-break:break-all', { textContent: detail }),
      element('button', main, { textContent: '返回 Qeltia', onclick: () => app.remove() }),
    ))
  }

  // Resolves to whether the address was opened. An address that does not start with `alipays:`
  // gives `false` and shows nothing.
  async function openApp(url) {
    const isAlipay = url.startsWith('alipays:')
    if (isAlipay)
      otherApp('支付宝小程序', new URL(url).searchParams.get('appId'))
    return isAlipay
  }

  // Posts the order to the wallet's `bill` or `pay` step and turns a failed reply into an error
  // with the server's message.
  async function askWallet(step, order) {
    const reply = await fetch(`/outside/wallet/${step}`, { method: 'POST', body: JSON.stringify(order) })
    const record = await reply.json()
    if (!reply.ok)
      throw new Error(record.message)
    return record
  }

  // Fetches the title and amount from the server before showing them. Then "paid" settles the bill
  // and is returned, "failed" throws, and "cancelled" is returned without another request.
  async function pay(order) {
    if (account === 'fail')
      throw new Error('微信没有响应')
    const { title, amount } = await askWallet('bill', order)
    const choice = await new Promise((resolve) => {
      view = show(element(
        'section',
        screen.replace('3000', '9500'),
        {},
        element('p', '', { textContent: `微信支付 · ${title}` }),
        element('strong', 'font-size:36px', { textContent: `￥${amount}` }),
        element('button', main.replace('#0077eb', '#07a050'), {
          textContent: '确认支付',
          onclick: () => resolve('paid'),
        }),
        element('button', other, { textContent: '用余额不足的卡支付', onclick: () => resolve('failed') }),
        element('button', other, { textContent: '取消支付', onclick: () => resolve('cancelled') }),
      ))
    })
    view.remove()
    if (choice === 'failed')
      throw new Error('余额不足')
    // Returns "paid" only after the server has accepted the payment. If it refuses, the error
    // reaches the caller instead.
    if (choice === 'paid')
      await askWallet('pay', order)
    return choice
  }

  let isAllowed = false
  const wechat = {
    services: async () => ['weixin'],
    pay,
    async share({ title, href }) {
      if (account === 'fail')
        throw new Error('微信没有响应')
      otherApp(`微信 · ${title}`, href)
    },
    async launchMiniProgram({ id, path }) {
      if (account === 'fail')
        throw new Error('微信没有响应')
      otherApp('微信小程序', `${id}/${path}`)
    },
    async authorize() {
      if (account === 'fail')
        throw new Error('微信没有响应')
      // Consent lasts until the page loads again, so later calls skip the question. A refusal
      // leaves `isAllowed` false, and the next call asks again.
      isAllowed = isAllowed || await new Promise((resolve) => {
        view = show(element(
          'section',
          screen.replace('3000', '9500'),
          {},
          element('strong', 'font-size:22px', { textContent: 'Qeltia 申请使用你的微信昵称和头像' }),
          element('button', main.replace('#0077eb', '#07a050'), {
            textContent: '允许',
            onclick: () => resolve(true),
          }),
          element('button', other, { textContent: '拒绝', onclick: () => resolve(false) }),
        ))
      })
      view?.remove()
      if (!isAllowed)
        throw new Error('用户拒绝授权')
      return account
    },
  }

  // The app finds the services here. A service that is not switched on is `undefined`, but "none"
  // and "fail" are ordinary non-empty values: their objects exist, and the errors come from the
  // methods.
  window.qeltiaPhone = {
    oneTap: sim ? oneTap : undefined,
    wechat: account ? wechat : undefined,
    openApp: setting('alipay') ? openApp : undefined,
  }
}
