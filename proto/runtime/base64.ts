export function bytesToBase64(bytes: Uint8Array): string {
  let text = ''
  // Convert the bytes in parts, because the number of arguments of a function call is limited.
  for (let i = 0; i < bytes.length; i += 0x2000)
    text += String.fromCharCode(...bytes.subarray(i, i + 0x2000))
  return btoa(text)
}

export function base64ToBytes(text: string): Uint8Array {
  return Uint8Array.from(atob(text), char => char.charCodeAt(0))
}
