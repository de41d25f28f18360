// A file's size in words.

/** For people, in decimal units. */
export function describeSize(bytes: number): string {
  if (bytes >= 1_000_000) return `${(bytes / 1_000_000).toFixed(1)} MB`;
  if (bytes >= 1000) return `${Math.round(bytes / 1000)} kB`;
  return `${bytes} bytes`;
}

/** For the log. */
export function kilobytes(bytes: number): string {
  return `${Math.round(bytes / 1024)}KB`;
}

export function wholeMegabytes(bytes: number): number {
  return Math.round(bytes / 1024 / 1024);
}
