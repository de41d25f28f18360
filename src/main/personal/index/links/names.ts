// The names and addresses by which people are found.
import { wordsWithin } from '../../../../shared/language/arabic.ts';
import { nameKey } from '../../../../shared/language/names.ts';
import { firstName } from '../../../../shared/language/person-name.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import type { EntityKeyEntry } from '../graph/vocabulary.ts';

const MIN_KEY = 3;
const MAX_CANDIDATES = 40;
const ADDRESS = /^[^@\s]+@[^@\s]+$/;
const ADDRESS_IN_TEXT = /[^@\s,;<>()]+@[^@\s,;<>()]+\.[a-z]{2,}/g;
const NOBODY = /^(?:speaker \d+|you)$/;

/** What a person can be looked up by. An address also gives the name in front of its "@". */
export function entityKeysFor(
  person: string,
  names: readonly string[],
  emails: readonly string[] = [],
): EntityKeyEntry[] {
  const keys = new Set<string>();
  for (const key of names.map(nameKey)) {
    if (!key || NOBODY.test(key)) continue;
    keys.add(key);
    const first = firstName(key);
    if (first.length >= MIN_KEY) keys.add(first);
  }
  for (const address of emails.map((email) => email.trim().toLowerCase())) {
    if (!ADDRESS.test(address)) continue;
    keys.add(address);
    const name = nameKey(address.split('@', 1)[0] ?? '');
    if (name.length >= MIN_KEY) keys.add(name);
  }
  return [...keys].map((key) => ({ key, person }));
}

/** What in a question may be a person: its addresses, its words, and each two words that follow each other. */
export function nameCandidates(text: string, max = MAX_CANDIDATES): string[] {
  const candidates = new Set(text.toLowerCase().match(ADDRESS_IN_TEXT));
  const words = splitWords(nameKey(text)).filter((word) => word.length >= 2);
  for (const [at, word] of words.entries()) {
    if (candidates.size >= max) break;
    const next = words[at + 1];
    for (const name of wordsWithin(word)) {
      candidates.add(name);
      if (next) candidates.add(`${name} ${next}`);
    }
  }
  return [...candidates];
}
