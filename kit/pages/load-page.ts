import type { Component } from 'vue'

export type PageLoader = () => Promise<{ default: Component }>

/** Loads a page's file. Browsers remember one that could not be fetched, so that a second try needs another address. */
export async function loadPage(load: PageLoader): Promise<Component> {
  try {
    return (await load()).default
  }
  catch (error) {
    const [address] = /\w+:\/\/\S+/.exec(String(error)) ?? []
    if (!address)
      throw error
    const again = new URL(address)
    again.searchParams.set('again', String(Date.now()))
    const page = await import(/* @vite-ignore */ again.href)
    if (!page.default)
      throw error
    return page.default
  }
}
