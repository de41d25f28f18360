// Whether a sentence says to put the song on, or not to.
import { wholeWords } from '../../../../shared/text/phrases.ts';
import type { PlayIntent } from '../playing/lines.ts';
import { foldArabic, straightenQuotes } from './folding.ts';

const NOT_PLAY_EN = wholeWords(
  "(?:don't|dont|do not|no need to|without|never) (?:play|playing|start|starting|putt?(?:ing)?(?: it| that| this)? on)",
  'not play(?:ing)?',
  'no (?:need to )?play',
);
/** "Don't play it" as one word, as it is said in Egypt. */
export const NOT_PLAY_WORD_AR = 'م(?:ا ?)?ت?شغل(?:هالي|ها)?ش';
const NOT_PLAY_AR = new RegExp(
  `${NOT_PLAY_WORD_AR}|(?:من غير|بدون) (?:ما )?تشغ(?:ل|يل)|مش عايزك? (?:تشغل|اسمعها)`,
);

const PLAY_EN = wholeWords(
  '(?:play|put on|start) (?:it|that|this|the song|the track)',
  'put (?:it|that|this) on',
  'on spotify',
);
const PLAY_AR = /شغل(?:هالي|ها|يها|هولي)?(?:\s|$)|وشغل/;

export function readPlayIntent(text: string): PlayIntent | undefined {
  const said = straightenQuotes(foldArabic(text).toLowerCase());
  if (NOT_PLAY_EN.test(said) || NOT_PLAY_AR.test(said)) return 'dont-play';
  return PLAY_EN.test(said) || PLAY_AR.test(said) ? 'play' : undefined;
}
