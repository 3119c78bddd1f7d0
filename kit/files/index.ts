export { chooseFile, choosePictures } from './choose'
export { previewPictures } from './preview'
export { saveDownloaded, saveToAlbum } from './save'
export { download, upload } from './transfer'
