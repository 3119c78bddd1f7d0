import type { MessageType } from './message'

/** Describes a method of a service. The development platform needs this to decode requests and encode replies. */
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
