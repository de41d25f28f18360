// Reduces a caller's word to a short token that is safe to count by.

export function signalSlug(value: unknown, max = 24): string {
  if (typeof value !== 'string' && typeof value !== 'number') return '';
  return String(value)
    .toLowerCase()
    .trim()
    .replace(/[^a-z0-9._:-]+/g, '_')
    .replace(/^_+|(?<!_)_+$/g, '')
    .slice(0, max);
}
