// The forms of one English word: "goes", "went" and a learner's "goed" are all "go".
import { splitWords } from '../../../../../shared/text/strings.ts';
import { IRREGULAR_VERBS } from '../../../../language/text/words/irregular-verbs.ts';

/** The plain form, and other forms that no ending makes of it. */
const IRREGULAR = `
  get gotten, am is are be been being, was were, have has, do does,
  a an, this these, that those, i me, he him, she her, they them, we us, it its, who whom which, much many, few fewer less,
  yes yeah, tooth teeth, foot feet, child children childrens, man men, woman women, person people, mouse mice, life lives,
  wife wives, knife knives, half halves, shelf shelves, leaf leaves, good well better best, bad worse worst`;

const PLAIN_FORMS = new Map(
  [...IRREGULAR_VERBS, ...IRREGULAR.split(',').map(splitWords)].flatMap(([plain = '', ...forms]) =>
    forms.map((form) => [form, plain] as const),
  ),
);

function withoutEnding(word: string): string {
  return word
    .replace(/(?<=\w)ie[sd]$/, 'y')
    .replace(/(?<=[aeiouy]\w*)(?:ing|ed|ly)$|(?<=\w{3})(?<!s)s$/, '')
    .replace(/(?<=\w)e$/, '')
    .replace(/(?<=[aeiou])([^aeiou])\1$/, '$1');
}

/** Words that have the same stem are forms of one another. It need not be a word itself. */
export function stemOf(word: string): string {
  return withoutEnding(PLAIN_FORMS.get(word) ?? word);
}
