// Whether a file is the one that was wanted, although the browser may have saved it as "report (1).pdf".
import { searchFor, searchForm } from '../../../shared/language/search.ts';

const COPY_COUNTER = /\s*\(\d+\)\s*$/;
const EXTENSION = /\.[a-z0-9]{1,8}$/;
/** A shorter text turns up inside too many unrelated names. */
const MIN_CONTAINED_CHARS = 3;

/** A name in its search form without the copy counter before its extension. */
function stemOf(name: string): string {
  const dot = name.lastIndexOf('.');
  const end = dot > 0 ? dot : name.length;
  return name.slice(0, end).replace(COPY_COUNTER, '').trim() + name.slice(end);
}

/** `wanted` is a name, part of one, or an extension with its dot. The empty text matches every name. */
export function matchesWanted(name: string, wanted: string): boolean {
  const have = searchForm(name);
  const want = searchForm(wanted);
  if (!want) return true;
  if (want.startsWith('.')) return have.endsWith(want);
  if (stemOf(have) === stemOf(want)) return true;
  const base = want.replace(EXTENSION, '');
  return stemOf(have).startsWith(base) || (base.length >= MIN_CONTAINED_CHARS && searchFor(base).isIn(have));
}
