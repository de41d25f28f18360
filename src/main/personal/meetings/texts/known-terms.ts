// The names and terms whose spelling the clean-up of a transcript is told.
import type { LexiconEntry } from '../../../../shared/data/lexicon.ts';
import type { Person } from '../../../../shared/meetings/records.ts';

const SPOKEN_KINDS: readonly string[] = ['name', 'brand', 'product', 'place', 'term'];
const CHOSEN_SOURCES: readonly string[] = ['manual', 'edit', 'profile'];
const USUAL_HITS = 3;
const TERM_CHARS = { fewest: 2, most: 60 };
const NAMES_OF_A_PERSON = 2;
const MAX_TERMS = 80;

type Entry = Pick<LexiconEntry, 'kind' | 'canonical' | 'locked' | 'source' | 'hits'>;

function isConfirmed({ kind, locked, source, hits }: Entry): boolean {
  return SPOKEN_KINDS.includes(kind) && (locked || CHOSEN_SOURCES.includes(source) || hits >= USUAL_HITS);
}

/** People first, then the dictionary: what is locked, and then by use. */
export function meetingTerms(
  entries: readonly Entry[],
  people: readonly Pick<Person, 'names' | 'confirmedByUser'>[],
  max = MAX_TERMS,
): string[] {
  const names = people
    .filter(({ confirmedByUser }) => confirmedByUser)
    .flatMap((person) => person.names.slice(0, NAMES_OF_A_PERSON));
  const words = entries
    .filter(isConfirmed)
    .toSorted((one, other) => Number(other.locked) - Number(one.locked) || other.hits - one.hits)
    .map(({ canonical }) => canonical);
  const terms = new Map<string, string>();
  for (const term of [...names, ...words].map((each) => each.trim())) {
    const key = term.toLowerCase();
    const fits = term.length >= TERM_CHARS.fewest && term.length <= TERM_CHARS.most;
    if (fits && !terms.has(key)) terms.set(key, term);
  }
  return [...terms.values()].slice(0, max);
}
