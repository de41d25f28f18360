// Reads as much as is complete of a planner's JSON answer that may be cut anywhere.
import { asTrimmed, parseJson } from '../../../../shared/basics/records.ts';

export interface PartialPlan {
  /** Empty until it is complete. */
  goal: string;
  /** Null until the list is closed. */
  environment: unknown[] | null;
  actions: unknown[];
}

/** The offset after a value, or null when the value is unfinished. */
type End = number | null;

function skip(text: string, from: number, skipped: RegExp): number {
  let at = from;
  while (skipped.test(text.charAt(at))) at++;
  return at;
}

function stringEnd(text: string, start: number): End {
  for (let at = start + 1; at < text.length; at++) {
    if (text[at] === '\\') at++;
    else if (text[at] === '"') return at + 1;
  }
  return null;
}

function nestedEnd(text: string, start: number): End {
  let depth = 0;
  let at: End = start;
  while (at !== null && at < text.length) {
    const character = text.charAt(at);
    if ('{['.includes(character)) depth++;
    else if ('}]'.includes(character) && --depth === 0) return at + 1;
    at = character === '"' ? stringEnd(text, at) : at + 1;
  }
  return null;
}

function valueEnd(text: string, start: number): End {
  if (text[start] === '"') return stringEnd(text, start);
  if (text[start] === '{' || text[start] === '[') return nestedEnd(text, start);
  // More digits may follow a number that ends the text.
  const end = skip(text, start, /[^\s,\]}]/);
  return end < text.length ? end : null;
}

/** Null when the value is unfinished or is not JSON. */
function readValue(text: string, start: number): { value: unknown; end: number } | null {
  const end = valueEnd(text, start);
  const value = end === null ? undefined : parseJson(text.slice(start, end));
  return end === null || value === undefined ? null : { value, end };
}

/** Where the value of each top-level key starts. */
function topLevelKeys(text: string): Map<unknown, number> {
  const starts = new Map<unknown, number>();
  let at: End = text.includes('{') ? text.indexOf('{') + 1 : null;
  while (at !== null) {
    const keyStart = skip(text, at, /[\s,]/);
    const key = text[keyStart] === '"' ? readValue(text, keyStart) : null;
    const colon = key && skip(text, key.end, /\s/);
    if (!key || !colon || text[colon] !== ':') break;
    const start = skip(text, colon + 1, /\s/);
    starts.set(key.value, start);
    at = valueEnd(text, start);
  }
  return starts;
}

function readList(text: string, start: number | undefined): { items: unknown[]; closed: boolean } {
  const items: unknown[] = [];
  if (start === undefined || text[start] !== '[') return { items, closed: false };
  let at = skip(text, start + 1, /[\s,]/);
  while (text[at] !== ']') {
    const item = readValue(text, at);
    if (!item) return { items, closed: false };
    items.push(item.value);
    at = skip(text, item.end, /[\s,]/);
  }
  return { items, closed: true };
}

export function readPartialPlan(text: string): PartialPlan {
  const starts = topLevelKeys(text);
  const goal = readValue(text, starts.get('goal') ?? text.length)?.value;
  const environment = readList(text, starts.get('environment'));
  return {
    goal: asTrimmed(goal),
    environment: environment.closed ? environment.items : null,
    actions: readList(text, starts.get('actions')).items,
  };
}
