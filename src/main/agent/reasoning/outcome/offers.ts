// Offers of further help ("Want me to…"): at most two in an answer, and none that was made before.
import { either, openingWords } from '../../../../shared/text/phrases.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';

const MAX_OFFERS = 2;
/** Two offers are the same when they share this much of the shorter one's words. */
const SAME_OFFER_SHARE = 0.6;

const BULLET = /^[-*•]\s+/;
const ENGLISH_OFFER = openingWords(
  String.raw`(?:(?:and|or|so|also|otherwise|alternatively)[,\s]+)?` +
    either(
      '(?:do you )?want me to|would you (?:like|want)(?: me)? to|shall i|should i|need me to',
      "if you(?:'?d| would)? (?:want|like|prefer)|if (?:that|this|it) helps",
      "i (?:can|could) also|(?:i'?d be )?happy to|let me know if|just let me know|feel free to ask",
    ),
);
const ARABIC_OFFER = new RegExp(
  `^${either('و|أو ')}?` +
    either(
      'هل (?:تريد|تريدني|تحب|تود|توده)|إذا (?:أردت|اردت|تحب|حبيت|رغبت)',
      'لو (?:حبيت|تحب|عايز|عاوز|تريد|أردت)|يمكنني أيضًا|يمكنني ايضا|أستطيع أيضًا|أخبرني إذا|قل لي إذا',
    ),
);

/** The full stop of "report.pdf" or "3.5" ends nothing. */
const INSIDE_SENTENCE = String.raw`(?:[^.!?؟\n]|\.(?=[a-z0-9]))`;
const END_MARKS = String.raw`[.!?؟]+["'”’»)\]]*`;
const SENTENCE = new RegExp(String.raw`${INSIDE_SENTENCE}+(?:${END_MARKS}|\n+)?|${END_MARKS}|\n+`, 'g');

const COMMON_WORDS = wordSet(`
  want would like shall should need you your can could also the for and that this them with let know just happy`);

/** Joined again, the pieces are the text. */
const sentencesOf = (text: string): string[] => text.match(SENTENCE) ?? [];

function isOffer(sentence: string): boolean {
  const opening = sentence.trim().replace(BULLET, '');
  return ENGLISH_OFFER.test(opening) || ARABIC_OFFER.test(opening);
}

function offersIn(text: string): string[] {
  return sentencesOf(text)
    .filter(isOffer)
    .map((sentence) => sentence.trim());
}

function tellingWords(offer: string): Set<string> {
  const words = offer.toLowerCase().match(/[\p{L}\p{N}]{3,}/gu) ?? [];
  return new Set(words.filter((word) => !COMMON_WORDS.has(word)));
}

function sameOffer(first: Set<string>, second: Set<string>): boolean {
  const smaller = Math.min(first.size, second.size);
  return smaller > 0 && first.intersection(second).size / smaller >= SAME_OFFER_SHARE;
}

/** The text without the offers that `earlier` texts made or that are too many; all of it when nothing would be left. */
export function trimOffers(text: string, earlier: readonly string[] = [], max = MAX_OFFERS): string {
  const madeBefore = earlier.flatMap(offersIn).map(tellingWords);
  let kept = 0;
  const pieces = sentencesOf(text).map((sentence) => {
    if (!isOffer(sentence)) return sentence;
    const words = tellingWords(sentence);
    if (kept >= max || madeBefore.some((made) => sameOffer(made, words))) return /\n*$/.exec(sentence)?.[0];
    kept++;
    return sentence;
  });
  const trimmed = pieces.join('');
  if (trimmed === text) return text;
  return (
    trimmed
      .replace(/[ \t]+\n/g, '\n')
      .replace(/\n{3,}/g, '\n\n')
      .trim() || text
  );
}

/** A status line is no place for an offer. */
export function quietOffer(text: string): string {
  return isOffer(text) ? '' : text;
}
