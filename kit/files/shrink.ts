/** iPhones cannot draw larger pictures. In px. */
const maxArea = 16_000_000

/**
 * Converts a picture to a JPEG whose sides have at most `maxSide` px. Drawing also turns it upright, as browsers apply
 * its EXIF orientation.
 * A long screenshot may be longer: its shorter side keeps up to 40% of `maxSide`, so that its text stays legible.
 */
export async function shrink(picture: File, maxSide: number) {
  const url = URL.createObjectURL(picture)
  try {
    const image = new Image()
    // Don't use `image.decode()`: it takes several times as much memory for a large photo.
    await new Promise((resolve, reject) => Object.assign(image, { onload: resolve, onerror: reject, src: url }))
    const { naturalWidth: width, naturalHeight: height } = image
    const wanted = Math.max(maxSide / Math.max(width, height), 0.4 * maxSide / Math.min(width, height))
    const scale = Math.min(1, wanted, Math.sqrt(maxArea / (width * height)))
    const canvas = document.createElement('canvas')
    canvas.width = Math.round(width * scale)
    canvas.height = Math.round(height * scale)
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
