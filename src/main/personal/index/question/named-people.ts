// Which known people a text names.
import { normalizeForMatch } from '../../../../shared/language/arabic.ts';
import { padded } from './arabic-phrases.ts';

const MIN_FIRST_NAME = 3;
/** What a speaker is called before anybody has named them. */
const NO_NAME = /^(?:speaker\s*\d+|you)$/i;
const BETWEEN_WORDS = /[^\p{L}\p{N}]+/u;

interface KnownName {
  name: string;
  folded: string;
  /** Undefined when it is too short, or shared by several. */
  firstName: string | undefined;
}

export interface NamedPerson {
  name: string;
  /** Not just by the first name. */
  inFull: boolean;
}

/** Finds the names in one text after another. Only a first name that a single person has stands for that person. */
export function nameFinder(names: readonly string[]): (text: string) => NamedPerson[] {
  const firstNameOf = (name: string) => normalizeForMatch(name).split(' ', 1)[0] ?? '';
  const distinct = [...new Set(names)];
  const bearers = Map.groupBy(distinct, firstNameOf);
  const known: KnownName[] = distinct
    .filter((name) => !NO_NAME.test(name.trim()) && normalizeForMatch(name))
    .map((name) => {
      const firstName = firstNameOf(name);
      const isItsOwn = firstName.length >= MIN_FIRST_NAME && bearers.get(firstName)?.length === 1;
      return { name, folded: padded(name), firstName: isItsOwn ? firstName : undefined };
    });

  return (text) => {
    if (known.length === 0) return [];
    const whole = padded(text);
    const inFull = known.filter(({ folded }) => whole.includes(folded));
    // "Lina Kamel" does not name Kamel Younes.
    const rest = inFull.reduce((left, { folded }) => left.replaceAll(folded, ' '), whole);
    const words = new Set(rest.split(BETWEEN_WORDS));
    const byFirstName = ({ firstName }: KnownName) => firstName !== undefined && words.has(firstName);
    return known
      .filter((name) => inFull.includes(name) || byFirstName(name))
      .map((name) => ({ name: name.name, inFull: inFull.includes(name) }));
  };
}

export function namedPeople(question: string, names: readonly string[]): string[] {
  return nameFinder(names)(question).map(({ name }) => name);
}
