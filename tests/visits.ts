/** How a route is opened for its picture and for the test that opens every page. */
export interface Visit {
  /** Account name or number; the village head when it is not given. */
  as?: string
  /** Its query; read when the platform is up, so that it can name real records. */
  query?: () => Record<string, string>
}

/** Routes that need another account or a query. */
export const visits: Record<string, Visit> = {
}
