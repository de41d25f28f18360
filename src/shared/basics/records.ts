// Readers for values that crossed a boundary (a file, a page, a model, a peer) and may hold anything.

export type UnknownRecord = Record<string, unknown>;

export function isRecord(value: unknown): value is UnknownRecord {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

export function asRecord(value: unknown): UnknownRecord {
  return isRecord(value) ? value : {};
}

export function asList(value: unknown): unknown[] {
  return Array.isArray(value) ? value : [];
}

/** The value when it is a string, else `fallback`. */
export function asString(value: unknown, fallback = ''): string {
  return typeof value === 'string' ? value : fallback;
}

export function textOrNull(value: unknown): string | null {
  return typeof value === 'string' ? value : null;
}

/** The value without the white space around it when it is a string, else the empty text. */
export function asTrimmed(value: unknown): string {
  return asString(value).trim();
}

/** A string, number or boolean as text; anything else as the empty text. */
export function toText(value: unknown): string {
  return typeof value === 'number' || typeof value === 'boolean' ? String(value) : asString(value);
}

/** The strings of a list, in order; other items are left out. */
export function asStrings(value: unknown): string[] {
  return asList(value).filter((item) => typeof item === 'string');
}

/** Bytes in either of their shapes; anything else as none. */
export function asBytes(value: unknown): Uint8Array {
  if (value instanceof ArrayBuffer) return new Uint8Array(value);
  return value instanceof Uint8Array ? value : new Uint8Array();
}

export function isFiniteNumber(value: unknown): value is number {
  return typeof value === 'number' && Number.isFinite(value);
}

export function asNumber(value: unknown, fallback = 0): number {
  return isFiniteNumber(value) ? value : fallback;
}

export function atLeastZero(value: unknown): number {
  return Math.max(0, asNumber(value));
}

/** A whole number, rounded down and never below 0. */
export function asCount(value: unknown): number {
  return Math.max(0, Math.floor(asNumber(value)));
}

export function isOneOf<const T>(value: unknown, choices: readonly T[]): value is T {
  return choices.some((choice) => choice === value);
}

export function oneOf<const T, const F>(value: unknown, choices: readonly T[], fallback: F): T | F {
  return isOneOf(value, choices) ? value : fallback;
}

/** The parsed value, or undefined when the text is not JSON. */
export function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

/** For an argument that has no harmless fallback, because it would be stored in place of what was there. */
export function requireString(value: unknown, what: string): string {
  if (typeof value !== 'string') throw new TypeError(`${what} must be text.`);
  return value;
}

/** The same for a switch. */
export function requireBoolean(value: unknown, what: string): boolean {
  if (typeof value !== 'boolean') throw new TypeError(`${what} must be true or false.`);
  return value;
}
