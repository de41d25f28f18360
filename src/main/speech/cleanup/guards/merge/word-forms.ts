// The forms of one English word: "goes", "went" and a learner's "goed" are all "go".
import { splitWords } from '../../../../../shared/text/strings.ts';

/** The plain form, and the forms that no ending makes of it. */
const IRREGULAR = `
  go went gone, take took taken, come came, get got gotten, give gave given, make made, say said, see saw seen,
  know knew known, think thought, find found, tell told, leave left, feel felt, keep kept, begin began begun,
  show shown, hear heard, run ran, bring brought, write wrote written, sit sat, stand stood, lose lost, pay paid,
  meet met, send sent, build built, fall fell fallen, buy bought, speak spoke spoken, spend spent, grow grew grown,
  win won, teach taught, catch caught, eat ate eaten, drink drank drunk, drive drove driven, fly flew flown,
  forget forgot forgotten, break broke broken, choose chose chosen, sell sold, sleep slept, throw threw thrown,
  understand understood, wear wore worn, wake woke woken, hold held, sing sang sung, swim swam swum, feed fed,
  fight fought, hide hid hidden, lend lent, ride rode ridden, ring rang rung, rise rose risen, shake shook shaken,
  steal stole stolen, draw drew drawn, become became, am is are be been being, was were, have has, do does,
  a an, this these, that those, i me, he him, she her, they them, we us, who whom which, much many, few fewer less,
  yes yeah, tooth teeth, foot feet, child children childrens, man men, woman women, person people, mouse mice, life lives,
  wife wives, knife knives, half halves, shelf shelves, leaf leaves, good well better best, bad worse worst`;

const PLAIN_FORMS = new Map(
  IRREGULAR.split(',').flatMap((row) => {
    const [plain = '', ...forms] = splitWords(row);
    return forms.map((form) => [form, plain] as const);
  }),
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
