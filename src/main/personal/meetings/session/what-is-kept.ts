// What becomes of what is said, where it cannot be written down now or is not to be kept.
import { fillPlaceholders, joined, said, type Said, type Sayable } from '../../../../shared/language/said.ts';
import { providersNow } from '../../../core/account/local-api/providers-now.ts';
import { isIncognito } from '../../../core/store/incognito.ts';

const KEPT = said('What is said is kept.');
const NOT_KEPT = said('Nothing of this meeting is kept, because of Incognito.');
const NO_PROVIDER = said('No speech provider is set. Choose one in Settings, then Agent.');

/** It comes first, since the bar has room for two lines. */
export function whatIsKept(why: Sayable = ''): Said {
  return joined([isIncognito() ? NOT_KEPT : KEPT, why]);
}

export function tellsWhatIsKept(line: Sayable | null): boolean {
  return [KEPT, NOT_KEPT].some(({ text }) => fillPlaceholders(line ?? '').startsWith(text));
}

/** What the user should know before an hour is recorded. */
export function forewarning(): Said | null {
  if (providersNow()?.speech === null) return whatIsKept(NO_PROVIDER);
  return isIncognito() ? whatIsKept() : null;
}
