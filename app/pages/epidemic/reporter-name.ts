/** The reporter's name. For an anonymous report (`isDisplay` is 0) it is "匿名", even if the service sends the name. */
export function reporterName({ isDisplay, issueName }: { isDisplay: number, issueName: string }) {
  return (isDisplay && issueName) || '匿名'
}
