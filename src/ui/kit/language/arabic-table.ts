// The Arabic interface: every `*.ar.ts` file under src/ui, merged once when the page loads.
import generalRows from './general.ar.ts';
import type { ArabicRows } from './phrase.ts';

/** By path, so their order is fixed. */
export const AREA_TABLES = import.meta.glob<ArabicRows>(['../../**/*.ar.ts', '!**/general.ar.ts'], {
  eager: true,
  import: 'default',
});

/** A later row replaces an earlier one, so the general rows win. */
export const ARABIC_STRINGS: ReadonlyMap<string, string> = new Map(
  [...Object.values(AREA_TABLES), generalRows].flatMap((rows) => Object.entries(rows)),
);
