/**
 * Converts a picture to a JPEG whose sides have at most `maxSide` px. Drawing also turns it upright, as browsers apply its
 * EXIF orientation.
 */
export async function shrink(picture: File, maxSide: number) {
  const url = URL.createObjectURL(picture)
  try {
    const image = new Image()
    image.src = url
    await image.decode()
    const scale = Math.min(1, maxSide / Math.max(image.naturalWidth, image.naturalHeight))
    const canvas = document.createElement('canvas')
    canvas.width = Math.round(image.naturalWidth * scale)
    canvas.height = Math.round(image.naturalHeight * scale)
    const context = canvas.getContext('2d')!
    context.fillStyle = '#fff'
    context.fillRect(0, 0, canvas.width, canvas.height)
    context.drawImage(image, 0, 0, canvas.width, canvas.height)
    const blob = await new Promise<Blob | null>(resolve => canvas.toBlob(resolve, 'image/jpeg', 0.85))
    return blob ? new File([blob], picture.name.replace(/(\.\w+)?$/, '.jpg'), { type: 'image/jpeg' }) : picture
  }
  catch {
    // The browser cannot draw this format: return the original.
    return picture
  }
  finally {
    URL.revokeObjectURL(url)
  }
}
