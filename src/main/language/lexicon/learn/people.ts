// Notes the people that a text speaks of.
import { logger } from '../../../core/log/logger.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { findNamedPeople } from '../../text/repair/people.ts';
import { lexicon } from '../loaded.ts';
import { upsertEntry } from '../records/entries.ts';

const log = logger('contacts');

/** The caller saves the dictionary. Never throws. */
export function learnPeople(text: string): void {
  try {
    const names = isIncognito() ? [] : findNamedPeople(text);
    if (names.length === 0) return;
    for (const name of names)
      upsertEntry(lexicon(), name, { kind: 'name', source: 'learned', autoFix: true });
    log.info(`noted ${names.length} name(s)`);
  } catch (error) {
    log.error('could not note the names:', error);
  }
}
