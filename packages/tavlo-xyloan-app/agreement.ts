import { openDocument } from '@kit/files'

/** Opens the service agreement. The PDF was printed from service-agreement.html in this folder. */
export const viewAgreement = () => openDocument('static/xyloan/serviceAgreement.pdf')
