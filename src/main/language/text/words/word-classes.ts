// A small model of English word classes: enough to say whether a word can stand between two neighbours.
import { splitWords } from '../../../../shared/text/strings.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { normalizeToken } from './normalize.ts';

export type SlotVerdict = 'fits' | 'unfit' | 'unknown';

/** Bits of a class set. */
export const CLASS = {
  DET: 1,
  PREP: 2,
  PRON: 4,
  AUX: 8,
  CONJ: 16,
  NEG: 32,
  NOUN: 64,
  VERB: 128,
  ADJ: 256,
  ADV: 512,
  NUM: 1024,
  WH: 2048,
} as const;

const { DET, PREP, PRON, AUX, CONJ, NEG, NOUN, VERB, ADJ, ADV, NUM, WH } = CLASS;
const NOUN_LIKE = NOUN | ADJ | NUM | DET | PRON;
const CLOSED = DET | PREP | PRON | AUX | CONJ | NEG | WH;
const OPEN = NOUN | VERB | ADJ;

const FUNCTION_WORDS: readonly (readonly [number, string])[] = [
  [DET, 'the a an my your its our their every'],
  [DET | PRON, 'this these those his her each some any another both'],
  [DET | PRON | CONJ, 'that'],
  [DET | PRON | ADV, 'all'],
  [DET | ADV, 'no much enough'],
  [DET | CONJ, 'either neither'],
  [DET | ADJ, 'many few several'],
  [PRON, 'i you he she it we they me him us them mine yours hers ours theirs'],
  [PRON, 'myself yourself himself herself itself ourselves themselves'],
  [PRON, 'everyone everything someone something anyone anything nobody nothing'],
  [WH | PRON, 'who whom'],
  [WH | DET, 'whose'],
  [WH | DET | PRON, 'what which'],
  [WH | CONJ, 'when where'],
  [WH, 'why'],
  [WH | ADV, 'how'],
  [AUX, 'am is are was were can could will would shall should may might must ought'],
  [AUX | VERB, 'be been being have has had having do does did'],
  [PRON | AUX, 'im youre hes shes theyre ive weve theyve youll theyll id'],
  [PRON | AUX | ADJ, 'ill'],
  [
    AUX | NEG,
    'cant dont doesnt didnt isnt arent wasnt werent wont wouldnt couldnt shouldnt havent hasnt hadnt',
  ],
  [NEG, 'not'],
  [NEG | ADV, 'never'],
  [PREP | AUX, 'to'],
  [PREP, 'of at with from into onto between during without within against among beyond towards toward upon'],
  [PREP | ADV, 'in on by about over under through across behind around out up down off'],
  [PREP | CONJ, 'for after before until since than'],
  [CONJ, 'and or but nor if because although while unless whether'],
  [CONJ | ADV, 'so yet though'],
  [CONJ | PREP | ADV, 'as'],
  [ADV, 'very really quite too just also almost nearly already always often then here now soon'],
  [ADV, 'probably definitely actually again once twice'],
  [ADV | ADJ, 'even still only'],
  [ADV | PRON, 'there'],
];

/** Every class that a small word may have. */
export const SMALL_WORDS: ReadonlyMap<string, number> = new Map(
  FUNCTION_WORDS.flatMap(([classes, words]) => splitWords(words).map((word) => [word, classes] as const)),
);

/** For words longer than three letters that are not in the lexicon. The first match wins. */
const SUFFIXES: readonly (readonly [RegExp, number])[] = [
  [/(?:tion|sion|ment|ness|ity|ance|ence|ship|hood|ism|ology|ure)$/, NOUN],
  [/(?:ous|ful|ive|able|ible|ical|ic|ish|less|ary|est)$/, ADJ],
  [/ly$/, ADV | ADJ],
  [/ing$/, VERB | NOUN | ADJ],
  [/ed$/, VERB | ADJ],
  [/(?:er|or)$/, NOUN | ADJ],
  [/s$/, NOUN | VERB],
];

export const SUBJECT_PRONOUNS = wordSet('i we they he she it you');
export const MODALS = wordSet('can could will would shall should may might must');
const FORMS_OF_BE = wordSet('is are was were am');

/** Every class that the word may have; 0 for no word. */
function classesOf(word: string): number {
  // Most callers hand over a normalised word.
  const listed = SMALL_WORDS.get(word);
  if (listed) return listed;
  const form = normalizeToken(word);
  if (!form) return 0;
  const known = SMALL_WORDS.get(form);
  if (known) return known;
  if (/^\d+$/.test(form)) return NUM;
  if (form.length <= 3) return OPEN;
  return SUFFIXES.find(([ending]) => ending.test(form))?.[1] ?? OPEN;
}

export function hasClass(word: string, classes: number): boolean {
  return (classesOf(word) & classes) !== 0;
}

export function isClosedClass(word: string): boolean {
  return hasClass(word, CLOSED);
}

/** The classes that may follow a word; 0 when it puts no constraint. */
function slotAfter(word: string): number {
  if (hasClass(word, DET) && !hasClass(word, PRON | CONJ)) return NOUN | ADJ | ADV | NUM;
  const form = normalizeToken(word);
  return MODALS.has(form) || SUBJECT_PRONOUNS.has(form) ? VERB | AUX | ADV | NEG : 0;
}

function slotBefore(word: string): number {
  return FORMS_OF_BE.has(normalizeToken(word)) ? NOUN_LIKE | ADV | WH : 0;
}

/** Whether the word can stand between two others, either of which may be empty. */
export function slotVerdict(word: string, before: string, after: string): SlotVerdict {
  const fromLeft = slotAfter(before);
  const fromRight = slotBefore(after);
  const admitted = fromLeft && fromRight ? fromLeft & fromRight : fromLeft | fromRight;
  const classes = classesOf(word);
  if (!admitted || !classes) return 'unknown';
  if (!(classes & admitted)) return 'unfit';
  return classes & ~admitted ? 'unknown' : 'fits';
}
