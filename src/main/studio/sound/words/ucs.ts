// Reads categories of the Universal Category System, as "AMBRoom", "Ambience > Room Tone" or the start of a file name.
import path from 'node:path';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { CATID_PREFIX, UCS_CATEGORIES, UCS_CATID } from './ucs-categories.ts';

const LOWER_CATID = new Map([...UCS_CATID].map(([catId, value]) => [catId.toLowerCase(), value]));
/** Its category in capitals, and then the subcategory as a name. */
const CATID_SHAPE = /^([A-Z]+?)([A-Z][a-z][A-Za-z]*)?$/;
const COULD_BE_CATID = /^[a-z]{2,12}$/i;

export interface UcsName {
  catId: string | null;
  category: string | null;
  fxName: string | null;
  creator: string | null;
  source: string | null;
}

const NOT_UCS: UcsName = { catId: null, category: null, fxName: null, creator: null, source: null };

/** "AMBIENCE/ROOM TONE", or the category alone. */
export function catIdToUcs(catId: string): string | null {
  const known = UCS_CATID.get(catId) ?? LOWER_CATID.get(catId.toLowerCase());
  if (known) return known;
  const [, prefix = '', abbreviation] = CATID_SHAPE.exec(catId) ?? [];
  const category = CATID_PREFIX.get(prefix);
  if (!category) return null;
  if (!abbreviation) return category;
  const wanted = abbreviation.toUpperCase();
  const subcategory = UCS_CATEGORIES[category]?.find(
    (name) =>
      name.replace(/[^A-Z]/g, '').startsWith(wanted) || name.replace(/[AEIOU]/g, '').startsWith(wanted),
  );
  return subcategory ? `${category}/${subcategory}` : category;
}

/** Of a CatID or a category that is written out. */
export function resolveUcs(text: string): string | null {
  const written = text.trim();
  const ofCatId = COULD_BE_CATID.test(written) ? catIdToUcs(written) : null;
  if (ofCatId) return ofCatId;
  const named = collapseSpaces(written.toUpperCase().replace(/\s*[/>|-]\s*/, '/'));
  const [category = '', subcategory = ''] = named.split('/');
  if (!Object.hasOwn(UCS_CATEGORIES, category)) return null;
  return UCS_CATEGORIES[category]?.includes(subcategory) ? `${category}/${subcategory}` : category;
}

/** Of a file that is named CatID_FXName_Creator_Source. */
export function parseUcsName(fileName: string): UcsName {
  const base = path.basename(fileName).replace(/\.[a-z0-9]{2,5}$/i, '');
  const [first = '', fxName, creator = '', ...source] = base.split('_');
  // A category of the user's own may follow a dash.
  const catId = first.split('-', 1)[0]?.trim() ?? '';
  const category = fxName !== undefined && COULD_BE_CATID.test(catId) ? catIdToUcs(catId) : null;
  if (!category) return NOT_UCS;
  return {
    catId,
    category,
    fxName: fxName?.trim() || null,
    creator: creator.trim() || null,
    source: source.join('_').trim() || null,
  };
}
