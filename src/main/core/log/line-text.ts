// What a call of the console comes to, as one text.

/** The methods by which the program logs. */
export type ConsoleMethod = 'log' | 'warn' | 'error';

function describe(value: unknown): string {
  if (typeof value === 'string') return value;
  if (value instanceof Error) return `${value.message}\n${value.stack ?? ''}`;
  try {
    // A quotation mark within a text would end the quotation, and what follows it would not be masked.
    return JSON.stringify(value)?.replaceAll(String.raw`\"`, "'") ?? String(value);
  } catch {
    return String(value);
  }
}

export function lineText(values: readonly unknown[]): string {
  return values.map(describe).join(' ');
}
