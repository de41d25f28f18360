// What every improvement event begins with, and the language of a text.
import { asString, type UnknownRecord } from '../../basics/records.ts';
import { countMatches } from '../../text/strings.ts';
import { IMPROVE_VERSION, type ImprovementEvent, type ValueOf } from './schema.ts';
import { scrubImprovementEvent } from './scrub.ts';
import { hourOf } from './values.ts';

const OS_NAMES = new Map<string, ValueOf<'os'>>([
  ['win32', 'win'],
  ['darwin', 'mac'],
  ['linux', 'linux'],
]);

export interface CommonFacts {
  nowMs: number;
  os?: ValueOf<'os'>;
  ver?: string;
}

export function buildEvent(
  type: ValueOf<'type'>,
  { nowMs, os, ver }: CommonFacts,
  fields: UnknownRecord,
): ImprovementEvent | null {
  return scrubImprovementEvent({ v: IMPROVE_VERSION, t: type, hour: hourOf(nowMs), os, ver, ...fields });
}

export function osOf(platformName: string): ValueOf<'os'> {
  return OS_NAMES.get(platformName) ?? 'other';
}

export function minorVersion(version: string): string | undefined {
  return /^\d{1,2}\.\d{1,2}/.exec(version)?.[0];
}

/** How many letters of each script a text has. */
export function scriptsOf(text: string): { arabic: number; latin: number } {
  return {
    arabic: countMatches(text, /(?=\p{L})[\u0600-\u06FF]/gu),
    latin: countMatches(text, /[A-Za-z]/g),
  };
}

export function langOf(code: unknown, text = ''): ValueOf<'lang'> {
  const prefix = asString(code).toLowerCase().slice(0, 2);
  const { arabic, latin } = scriptsOf(text);
  if (arabic && latin) return 'mixed';
  if (prefix === 'en' || prefix === 'ar') return prefix;
  if (arabic) return 'ar';
  if (prefix) return 'other';
  return latin ? 'en' : 'unknown';
}
