/** Loads a file of the app. Browsers remember one that could not be fetched: the second try needs another address. */
export async function fetchModule<Module>(load: () => Promise<Module>): Promise<Module> {
  try {
    return await load()
  }
  catch (error) {
    const [, address] = /module: (\w+:\/\/\S+)/.exec(String(error)) ?? []
    if (!address)
      throw error
    const again = new URL(address)
    again.searchParams.set('again', String(Date.now()))
    return import(/* @vite-ignore */ again.href)
  }
}
