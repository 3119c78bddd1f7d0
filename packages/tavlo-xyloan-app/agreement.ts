import { openDocument } from '@kit/files'

/** The document is printed from service-agreement.html. */
export const viewAgreement = () => openDocument('static/xyloan/serviceAgreement.pdf')
