// Chooses the few terms whose spelling the recogniser is shown before a dictation.

const OWN_TERMS_MAX = 16;
const ASR_TERMS_MAX_CHARS = 240;
const SEPARATOR_CHARS = 2;
const MAX_TERMS_ON_SCREEN = 4;
const MIN_TERM_CHARS = 3;
/** A shorter key would be found inside unrelated words. */
const MIN_EMBEDDED_KEY_CHARS = 5;

export interface TermSources {
  /** From the user's dictionary. */
  own: readonly string[];
  /** Too many to send: only those that the focused window names are taken. */
  library: readonly string[];
  title?: string;
  process?: string;
  /** Voice coding applies to the focused window. */
  quillet?: boolean;
  /** Sent whenever they fit. */
  always?: readonly string[];
}

export function termKey(term: string): string {
  return term.toLowerCase().replace(/[\s._-]/g, '');
}

function padded(text: string): string {
  return ` ${text
    .toLowerCase()
    .replace(/[^\p{L}\p{N}.]+/gu, ' ')
    .trim()} `;
}

function termsOnScreen(library: readonly string[], title = '', process = ''): string[] {
  const haystack = padded(`${title} ${process}`);
  const compact = haystack.replaceAll(' ', '');
  if (!compact) return [];
  const found: string[] = [];
  for (const term of library.toSorted((first, second) => second.length - first.length)) {
    if (term.length < MIN_TERM_CHARS || found.length === MAX_TERMS_ON_SCREEN) break;
    const key = termKey(term);
    const shown =
      haystack.includes(padded(term)) || (key.length >= MIN_EMBEDDED_KEY_CHARS && compact.includes(key));
    if (shown && !found.some((longer) => termKey(longer).includes(key))) found.push(term);
  }
  return found;
}

export function asrTerms({ own, library, title, process, quillet, always = [] }: TermSources): string[] {
  const taken = new Map<string, string>();
  let room = ASR_TERMS_MAX_CHARS;

  /** False only when the term does not fit. */
  function offer(offered: string): boolean {
    const term = offered.trim();
    const key = termKey(term);
    if (!term || taken.has(key)) return true;
    if (term.length + SEPARATOR_CHARS > room) return false;
    taken.set(key, term);
    room -= term.length + SEPARATOR_CHARS;
    return true;
  }

  const libraryKeys = new Set(library.map(termKey));
  const personal = own.filter((term) => !libraryKeys.has(termKey(term))).slice(0, OWN_TERMS_MAX);
  for (const term of personal) if (!offer(term)) break;
  if (quillet) offer('Quillet');
  for (const term of termsOnScreen(library, title, process)) offer(term);
  for (const term of always) if (!offer(term)) break;
  return [...taken.values()];
}
