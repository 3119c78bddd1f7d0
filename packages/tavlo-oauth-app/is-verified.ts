/**
 * Whether somebody has verified their real name; undefined until their real-name record is loaded. The services call
 * this field `isNull`, although it is true when the record exists.
 */
export const isVerified = (user: { isNull?: boolean } | null | undefined) => user?.isNull
