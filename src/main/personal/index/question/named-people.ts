// Which known people a text names.
import { nameKey } from '../../../../shared/language/names.ts';
import { firstName } from '../../../../shared/language/person-name.ts';

const MIN_FIRST_NAME = 3;
/** What a speaker is called before anybody has named them. */
const NO_NAME = /^(?:speaker\s*\d+|you)$/i;
/** Whole words are found between blanks. */
const padded = (text: string) => ` ${nameKey(text)} `;
const BETWEEN_WORDS = /[^\p{L}\p{N}]+/u;

interface KnownName {
  name: string;
  folded: string;
  /** The first name between blanks. Undefined when it is too short, or shared by several. */
  first: string | undefined;
}

export interface NamedPerson {
  name: string;
  /** Not just by the first name. */
  inFull: boolean;
}

/** Finds the names in one text after another. Only a first name that a single person has stands for that person. */
export function nameFinder(names: readonly string[]): (text: string) => NamedPerson[] {
  const firstNameOf = (name: string) => firstName(nameKey(name));
  const distinct = [...new Set(names)];
  const bearers = Map.groupBy(distinct, firstNameOf);
  const known: KnownName[] = distinct
    .filter((name) => !NO_NAME.test(name.trim()) && nameKey(name))
    .map((name) => {
      const first = firstNameOf(name);
      const isItsOwn = first.length >= MIN_FIRST_NAME && bearers.get(first)?.length === 1;
      return { name, folded: padded(name), first: isItsOwn ? ` ${first} ` : undefined };
    });

  return (text) => {
    if (known.length === 0) return [];
    const whole = padded(text);
    const inFull = known.filter(({ folded }) => whole.includes(folded));
    // "Lina Kamel" does not name Kamel Younes.
    const rest = inFull.reduce((left, { folded }) => left.replaceAll(folded, ' '), whole);
    const words = ` ${rest.split(BETWEEN_WORDS).join(' ')} `;
    const byFirstName = ({ first }: KnownName) => first !== undefined && words.includes(first);
    return known
      .filter((name) => inFull.includes(name) || byFirstName(name))
      .map((name) => ({ name: name.name, inFull: inFull.includes(name) }));
  };
}

export function namedPeople(question: string, names: readonly string[]): string[] {
  return nameFinder(names)(question).map(({ name }) => name);
}
