// Whether two words could be heard for one another, whichever of the two alphabets each is written in.
import { normalizeToken } from './normalize.ts';
import { editDistance, soundKey } from './phonetics.ts';

/** The consonants, by the Latin letters that sound most like them. Those that also write vowels count as vowels. */
const ARABIC_CONSONANTS = new Map(
  Object.entries({
    b: 'بپ',
    t: 'تطث',
    j: 'جچ',
    h: 'ح',
    k: 'خقكک',
    d: 'دضذ',
    r: 'ر',
    z: 'زظ',
    s: 'سص',
    sh: 'ش',
    g: 'غگ',
    f: 'فڤ',
    l: 'ل',
    m: 'م',
    n: 'ن',
  }).flatMap(([sound, letters]) => Array.from(letters, (letter) => [letter, sound] as const)),
);
const ARABIC_LETTER = /\p{Script=Arabic}/gu;
const OTHER_LETTER = /(?!\p{Script=Latin})\p{L}/u;

/** More than half of their consonants are the same. True as well for an alphabet whose sounds are not known here. */
export function soundsSimilar(first: string, second: string): boolean {
  const [one = '', other = ''] = [first, second].map((text) =>
    normalizeToken(text).replace(ARABIC_LETTER, (letter) => ARABIC_CONSONANTS.get(letter) ?? ''),
  );
  if (OTHER_LETTER.test(one + other)) return true;
  const keys = [soundKey(one), soundKey(other)] as const;
  return editDistance(...keys) < Math.max(...keys.map((key) => key.length)) / 2;
}
