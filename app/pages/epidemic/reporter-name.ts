/** The reporter's wish counts, not the service's care: one that hands out the name of an anonymous report gives nobody away. */
export const reporterName = ({ isDisplay, issueName }: { isDisplay: number, issueName: string }) => (isDisplay && issueName) || '匿名'
