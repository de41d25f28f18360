// Whether a request says anything of the person or their ways. It spares a model call after most runs, so what is in
// doubt counts as saying something.
import { either, wholeWords } from '../../../../shared/text/phrases.ts';
import { KNOWN_FOLDERS } from '../../../core/files/known-folders.ts';

/** "in my Downloads", "on my screen", "my Rome folder": where something lies says nothing of whose it is. */
const OWN_PLACES = new RegExp(
  String.raw`\b(?:my|our)\s+(?:\S+\s+)?${either(KNOWN_FOLDERS.join('|'), 'folders?|files?|screen|browser|computer|laptop|disk')}\b`,
  'gi',
);

const DATES =
  'Mon|Tues|Wednes|Thurs|Fri|Satur|Sun|January|February|March|April|May|June|July|August|September|October|November|December';

const TELLS: readonly RegExp[] = [
  wholeWords('my|our|mine|ours|myself'),
  // "I must", and not "must I" or "what I must".
  /(?:^|[.,:;!?\n]\s*|\b(?:and|but|because|since|so|as|if|when|that)\s+)(?:I|we)\b/i,
  wholeWords(
    'always|never|usually|normally|every time|from now on|prefer|favou?rite|rather|instead|remember|call me',
    "don'?t",
  ),
  // A name in the middle of a sentence. One that a path begins with is a folder's.
  new RegExp(
    String.raw`(?<=[\p{Ll}\d,'"]\s)(?!(?:${DATES})(?:day)?\b)(?=\p{Lu})\p{L}\p{Ll}+(?![\p{L}/\\])`,
    'u',
  ),
  // An address, or a number to call.
  /\S@\S|\d[\d\s().-]{6,}\d/,
  // "I", "we", "I have", "mine", "always", "I like", and whom somebody calls theirs.
  /(?<!\p{L})(?:[أا]نا|[إا]ني|[إا]حنا|نحن|عند(?:ي|نا)|بتاع(?:ي|نا)|دايما|دائما|على طول|كل مر[ةه]|بحب|بفضل|[أا]فضل)(?!\p{L})/u,
  /(?<!\p{L})(?!التي|حتي)(?:\p{L}{2,}تي|[أا]بي|[أا]مي|[أا]خي|[أا]بني|جوزي|مديري|زميلي|[أا]سمي|شغلي|رقمي|عنواني)(?!\p{L})/u,
];

export function tellsOfPerson(words: string): boolean {
  const text = words.replace(OWN_PLACES, ' ');
  return TELLS.some((sign) => sign.test(text));
}
