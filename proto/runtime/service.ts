import type { MessageType } from './message'

/** Describes a method for the development platform, which implements it. */
export interface Method {
  stream: boolean
  request: MessageType<any>
  reply: MessageType<any>
}

export interface Service {
  /** The name in the URL of a call, such as "tavlo.zara.Zara". */
  name: string
  methods: Record<string, Method>
}
