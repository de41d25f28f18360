// "Hey, it's Maya from sales": the name by which somebody introduces themselves.
import { DAY_NAMES } from '../../../../shared/basics/time.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';

const THIS_IS = String.raw`(?:[Tt]his is|[Ii]t'?s|[Ii]'?m)`;
const NAME = String.raw`(\p{Lu}[\p{L}'’-]{1,20})`;

/** With whoever is greeted: "Hello Sam and Lina". */
const GREETING = String.raw`\b(?:[Hh]i|[Hh]ey|[Hh]ello)(?:\s+\p{L}+){0,3}`;

const SHAPES = [
  new RegExp(String.raw`${GREETING}[,\s]+${THIS_IS}\s+${NAME}`, 'u'),
  new RegExp(String.raw`^\s*${THIS_IS}\s+${NAME}(?![\p{L}\p{N}_])`, 'u'),
];

/** What small talk at the start of a call is about: "It's Monday again", "I'm OK". */
const NOT_NAMES = wordSet(`
  ${DAY_NAMES.join(' ').toLowerCase()} january february march july september october november december christmas easter
  ramadan eid ok okay google zoom teams microsoft english arabic egyptian american british`);
/** "I'm" itself, and "Acme's". */
const SHORTENED = /^I'|'s$/;

/** Only scripts with capital letters tell a name from another word. */
export function selfIntroName(text: string): string | null {
  const straight = text.replaceAll('’', "'");
  for (const shape of SHAPES) {
    const name = shape.exec(straight)?.[1];
    if (name && !SHORTENED.test(name) && !NOT_NAMES.has(name.toLowerCase())) return name;
  }
  return null;
}
