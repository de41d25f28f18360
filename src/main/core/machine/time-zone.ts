// The time zone that the user sits in.

/** A name such as "Africa/Cairo", or the empty text when it cannot be told. */
export function machineTimeZone(): string {
  const zone: string | undefined = Intl.DateTimeFormat().resolvedOptions().timeZone;
  return zone && zone !== 'Etc/Unknown' ? zone : '';
}
