import type { MessageType } from './message'

/** One method of a service, as the service's own side sees it. */
export interface Method {
  stream: boolean
  request: MessageType<any>
  reply: MessageType<any>
}

export interface Service {
  /** The name in the path of a call, "tavlo.zara.Zara". */
  name: string
  methods: Record<string, Method>
}
