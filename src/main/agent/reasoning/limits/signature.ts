// Names one exact tool call, whatever order its arguments came in.

/** The entries of a record, sorted by key in code-unit order. */
export function sortedEntries(record: object): [string, unknown][] {
  return Object.entries(record).sort(([first], [second]) => (first < second ? -1 : 1));
}

/** JSON with sorted keys. A value that has no JSON form is written as null. */
function stableStringify(value: unknown): string {
  if (typeof value === 'bigint') return 'null';
  if (typeof value !== 'object' || value === null) return JSON.stringify(value) ?? 'null';
  if (Array.isArray(value)) return `[${value.map(stableStringify).join(',')}]`;
  const entries = sortedEntries(value).map(
    ([key, item]) => `${JSON.stringify(key)}:${stableStringify(item)}`,
  );
  return `{${entries.join(',')}}`;
}

export function signatureOf(tool: string, args: unknown): string {
  return `${tool}:${stableStringify(args)}`;
}
