// The day of a meeting, as its texts write it.

/** "Tue Mar 04 2025", in local time. */
export function meetingDate({ startedAt }: { startedAt: string }): string {
  const date = new Date(startedAt);
  return Number.isNaN(date.getTime()) ? '' : date.toDateString();
}
