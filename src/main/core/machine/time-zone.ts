// The time zone that the user sits in.

/** Node keeps the time zone of its start. Touching the variable makes it look again, for every date of the program. */
function lookAgain(): void {
  if (process.env.TZ !== undefined) return;
  process.env.TZ = '';
  delete process.env.TZ;
}

/** A name such as "Africa/Cairo", or the empty text when it cannot be told. It may change while the program runs. */
export function machineTimeZone(): string {
  lookAgain();
  const zone: string | undefined = Intl.DateTimeFormat().resolvedOptions().timeZone;
  return zone && zone !== 'Etc/Unknown' ? zone : '';
}
