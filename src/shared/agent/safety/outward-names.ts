// Whether the name of a button or a link says that it acts on others, spends money or cannot be taken back.
import { ACT_WORDS, OUTWARD_NAMES, OUTWARD_NAMES_ANYWHERE } from './act-words.ts';
import { occurrences, phrases } from './phrases.ts';

const RISKY = phrases(OUTWARD_NAMES, OUTWARD_NAMES_ANYWHERE);
const SPENDING = phrases(ACT_WORDS.pay.names, ACT_WORDS.pay.anywhere);
/** A sign or a code of a currency beside a number. */
const AMOUNT =
  /\p{Sc} ?\p{Nd}|\p{Nd} ?(?:\p{Sc}|(?:USD|EUR|GBP|CHF|EGP|SAR|AED|INR|JPY|CNY|元|円|جنيه|ريال|درهم|دينار)(?!\p{L}))/u;

/** As a name reads: in plain letters, and without the marks that stretch a word or say where it may break. */
export function plainName(name: string): string {
  return name.normalize('NFKC').replace(/\p{Cf}|\u0640|[\u064B-\u0652]/gu, '');
}

/** The words in a button's name for which a press must be confirmed, in its plain form. */
export function riskyWordsIn(name: string): string[] {
  return occurrences(RISKY, plainName(name)).map(([word]) => word.toLowerCase());
}

/** Whether a button's name says that it spends money. */
export function namesSpending(name: string): boolean {
  const plain = plainName(name);
  return SPENDING.test(plain) || (AMOUNT.test(plain) && RISKY.test(plain));
}
