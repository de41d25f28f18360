// Takes the words of a command apart into options and operands, as the program would. An option that is not on the
// program's list makes the whole command one that may do anything.
import { splitWords } from '../../../../../shared/text/strings.ts';
import type { Word } from '../words.ts';

/**
 * "-abc" are letters, "--all" a word. With "=" they take a value, also from the next word, and with "@" that names a
 * file. "-#" is a number, as in `head -5`.
 */
type OptionTable = ReadonlyMap<string, '' | '=' | '@'>;

export interface GivenOption {
  name: string;
  value?: Word;
}

export interface Given {
  options: GivenOption[];
  operands: Word[];
  /** The values of options that name files. */
  files: Word[];
}

export function optionTable(written: string): OptionTable {
  return new Map(
    splitWords(written).flatMap((entry) => {
      const [, dashes = '', name = '', takes = ''] = /^(--?)(.+?)([=@]?)$/.exec(entry) ?? [];
      const kind = takes === '=' || takes === '@' ? takes : '';
      const names = dashes === '--' ? [`--${name}`] : [...name].map((letter) => `-${letter}`);
      return names.map((option) => [option, kind] as const);
    }),
  );
}

/** Null when an option is not on the list, or a word cannot be told. */
export function takeApart(words: readonly Word[], known: OptionTable): Given | null {
  const given: Given = { options: [], operands: [], files: [] };
  const rest = [...words];
  const take = (name: string, attached: string | undefined): boolean => {
    const kind = known.get(name);
    if (kind === undefined) return false;
    const value = attached !== undefined ? { text: attached } : kind ? rest.shift() : undefined;
    // An option where a value is due may be one that the program reads otherwise.
    if (value?.unknown || (kind && !value) || (attached === undefined && /^-./.test(value?.text ?? '')))
      return false;
    given.options.push({ name, ...(value && { value }) });
    if (kind === '@' && value) given.files.push(value);
    return true;
  };
  for (let word = rest.shift(); word; word = rest.shift()) {
    const { text } = word;
    if (word.unknown) return null;
    if (text === '--') {
      given.operands.push(...rest.splice(0));
    } else if (word.found || !/^-./.test(text)) {
      given.operands.push(word);
    } else if (text.startsWith('--')) {
      const [, name = text, value] = /^(--[^=]+)=([^]*)$/.exec(text) ?? [];
      if (!take(name, value)) return null;
    } else if (!(known.has('-#') && /^-\d+$/.test(text)) && !takeLetters(text.slice(1), known, take)) {
      return null;
    }
  }
  return given.operands.some((word) => word.unknown) ? null : given;
}

/** "-n5" is the value 5, and "-la" two options. */
function takeLetters(
  letters: string,
  known: OptionTable,
  take: (name: string, attached: string | undefined) => boolean,
): boolean {
  for (const [at, letter] of [...letters].entries()) {
    const name = `-${letter}`;
    const attached = known.get(name) ? letters.slice(at + 1) || undefined : undefined;
    if (!take(name, attached)) return false;
    if (known.get(name)) return true;
  }
  return true;
}
