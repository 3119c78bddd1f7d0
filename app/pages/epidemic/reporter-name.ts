/** The service may send the name even for an anonymous report (`isDisplay` is 0). It must not be shown then. */
export const reporterName = ({ isDisplay, issueName }: { isDisplay: number, issueName: string }) => (isDisplay && issueName) || '匿名'
