// A clock time that was meant in another time zone.

/** When this computer's clock shows what the clock of `zone` showed at `time`. Throws for a zone that nobody knows. */
export function sameClockTime(time: number, zone: string): number {
  // Swedish writes a time as ISO does, which without an offset is read as local.
  return Date.parse(new Date(time).toLocaleString('sv-SE', { timeZone: zone }).replace(' ', 'T'));
}
