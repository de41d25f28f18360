// Ids of stored records: a prefix, the time, and random digits for records made in the same millisecond.

export function randomHex(digits: number): string {
  return Array.from({ length: digits }, () => Math.floor(Math.random() * 16).toString(16)).join('');
}

/** Small letters and digits. */
export function randomLetters(count: number): string {
  return Array.from({ length: count }, () => Math.floor(Math.random() * 36).toString(36)).join('');
}

export function newId(prefix: string): string {
  return `${prefix}-${Date.now()}-${randomHex(12)}`;
}
