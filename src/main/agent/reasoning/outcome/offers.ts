// Offers of further help at the end of an answer ("Want me to…"): at most two, and none that was made before. What stands
// before them is the answer, which may be a message that offers something itself.
import { either, openingWords } from '../../../../shared/text/phrases.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';

const MAX_OFFERS = 2;
/** Two offers are the same when they share this much of the shorter one's words. */
const SAME_OFFER_SHARE = 0.6;

const BULLET = /^[-*•]\s+/;
/** Not "Shall I bring a cake?" and "Let me know if Thursday works", which people write to each other. */
const ENGLISH_OFFER = openingWords(
  String.raw`(?:(?:and|or|so|also|otherwise|alternatively)[,\s]+)?` +
    either('(?:do you )?(?:want|need) me to', 'would you (?:like|want) me to'),
);
const ARABIC_OFFER = /^(?:و|أو )?هل (?:تريد|تحب|تود)(?:ني)? أن أ/;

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

/** The answer itself, and the offers behind it, with the breaks between them. */
function withOffersApart(text: string): { answer: string; behind: string[] } {
  const sentences = sentencesOf(text);
  const end = sentences.findLastIndex((sentence) => sentence.trim() && !isOffer(sentence)) + 1;
  return { answer: sentences.slice(0, end).join(''), behind: sentences.slice(end) };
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
  const madeBefore = earlier
    .flatMap((each) => withOffersApart(each).behind.filter(isOffer))
    .map(tellingWords);
  const { answer, behind } = withOffersApart(text);
  const offers = behind.filter(isOffer);
  const isNew = (offer: string) => !madeBefore.some((made) => sameOffer(made, tellingWords(offer)));
  const kept = offers.filter(isNew).slice(0, max);
  if (kept.length === offers.length) return text;
  const rest = behind.filter((piece) => !isOffer(piece) || kept.includes(piece)).join('');
  return (answer + rest.replace(/\n{3,}/g, '\n\n')).trim() || text;
}

/** A status line is no place for an offer. */
export function quietOffer(text: string): string {
  return isOffer(text) ? '' : text;
}
