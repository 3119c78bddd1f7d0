import type { DescMethod, DescService } from '@bufbuild/protobuf'
import { Imports } from './imports'
import { folderOf } from './place'
import { commentOf, remarkOf } from './source'

const runtime = '../../runtime/client'

/** The folders of messages that every page uses. The clients import them statically. */
const sharedFolders = ['google', 'protobuf']

const isStream = (method: DescMethod) => method.methodKind === 'server_streaming'

const writes = /^(?:add|insert|save|update|delete|batchDelete)[A-Z]/
const verdicts = /^(?:code|value|result|flag|(?:is)?success)$/i

/**
 * Whether a call counts as successful even if its reply cannot be decoded. This holds for replies without fields,
 * for writes whose reply has no field that could report a failure, and for methods marked with
 * "// reply type assumed" in the schema.
 */
function isOpen(method: DescMethod): boolean {
  const { name, output: { fields }, parent: service } = method
  const remark = remarkOf(
    service.file,
    'service',
    service.file.services.indexOf(service),
    service.methods.indexOf(method),
  )
  return !fields.length
    || remark.startsWith('reply type assumed')
    || (writes.test(name) && !fields.some(field => verdicts.test(field.name)))
}

/**
 * Returns the service's name in URLs. A comment above the service can set it ("wire: tavlo.zara.Zara"). Otherwise it is
 * the service's own name.
 */
function wireName(service: DescService): string {
  const comment = commentOf(service.file, 'service', service.file.services.indexOf(service))
  return /^wire: (\S+)/m.exec(comment)?.[1] ?? service.typeName
}

/** Generates client.ts with the clients that the app uses to call the services. */
export function clientCode(services: DescService[]): string {
  const imports = new Imports()
  imports.add(runtime, 'client', 'value')
  imports.add(runtime, 'ClientType', 'type')
  imports.add(runtime, 'Metadata', 'type')
  imports.add('../../runtime/callback-client', 'callbackClient', 'value')
  imports.add('../../runtime/callback-client', 'CallbackClient', 'type')
  const loaders = new Set<string>()

  function signature(method: DescMethod): string {
    if (isStream(method))
      imports.add(runtime, 'ClientReadableStream', 'type')
    const result = isStream(method) ? 'ClientReadableStream' : 'Promise'
    return `${method.name}(request: ${imports.nameOf(method.input, 'type')}, metadata?: Metadata): ${result}<${imports.nameOf(method.output, 'type')}>`
  }

  /**
   * Generates the reference to the class of a method's reply, such as `[zaraMessages, 'CountryFarmerDto']`:
   * `zaraMessages` loads the messages of the package. Messages that every page uses are imported statically.
   */
  function replyType({ output }: DescMethod): string {
    const folder = folderOf(output.file)
    if (sharedFolders.includes(folder))
      return imports.nameOf(output, 'value')
    const loader = `${folder.replace(/\W(\w)/g, (_, letter) => letter.toUpperCase())}Messages`
    loaders.add(`const ${loader} = () => import('../${folder}/messages')\n`)
    return `[${loader}, '${output.name}']`
  }
  const reply = (method: DescMethod) => isOpen(method) ? `{ open: ${replyType(method)} }` : replyType(method)

  const clients = services.map((service) => {
    const name = `${service.name}PromiseClient`
    const unary = service.methods
      .filter(method => !isStream(method))
      .map(method => `  ${method.name}: ${reply(method)},\n`)
    const streams = service.methods
      .filter(isStream)
      .map(method => `  ${method.name}: ${imports.nameOf(method.output, 'value')},\n`)
    return `
export interface ${name} {
${service.methods.map(method => `  ${signature(method)}\n`).join('')}}
export const ${name}: ClientType<${name}> = /* @__PURE__ */ client('${wireName(service)}', {
${unary.join('')}}${streams.length ? `, {\n${streams.join('')}}` : ''})
export type ${service.name}Client = CallbackClient<${name}>
export const ${service.name}Client: ClientType<${service.name}Client> = /* @__PURE__ */ callbackClient(${name})
`
  })
  return [imports, '\n', ...loaders, ...clients].join('')
}

/** Generates service.ts, with which the development platform implements the services. */
export function serviceCode(services: DescService[]): string {
  const imports = new Imports()
  const views = services.map(service => `
export const ${service.name[0]!.toLowerCase()}${service.name.slice(1)}Service = {
  name: '${wireName(service)}',
  methods: {
${service.methods.map(method => `    ${method.name}: { stream: ${isStream(method)}, request: ${imports.nameOf(method.input, 'value')}, reply: ${imports.nameOf(method.output, 'value')} },\n`).join('')}  },
} as const
`)
  return [imports, ...views].join('')
}
