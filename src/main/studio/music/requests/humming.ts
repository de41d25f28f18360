// Tells whether words are the syllables of somebody humming.
import { splitWords } from '../../../../shared/text/strings.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';

const HUM_SYLLABLES = wordSet(`da de di do du dum dun la le li lo lu lum na ne ni no nu num ta te ti to tu tum
  ra re ri ro ru ba be bi bo bu bum pa pe pi po pu ma me mi mo mu ha he ho hu mm mmm hm hmm hmmm mhm
  doo dee daa laa naa taa baa dada lala nana tata bahbah oo ooh ah aah uh eh`);
/** Words that are said far more often than hummed. */
const NOT_HUMMING = wordSet('no do to so go he be me we the a i oh ok');

const MIN_HUM_WORDS = 2;
const SURE_RUN = 3;
const MIN_SHARE = 0.66;

function wordsOf(text: string): string[] {
  const plain = text
    .toLowerCase()
    .replace(/[-–—]/g, ' ')
    .replace(/[^\p{L}\p{N}\s']/gu, ' ');
  return splitWords(plain).map((word) => word.replace(/(.)\1{2,}/gu, '$1$1'));
}

const isHum = (word: string) => HUM_SYLLABLES.has(word) && !NOT_HUMMING.has(word);

export function looksLikeHumming(text: string): boolean {
  const words = wordsOf(text);
  const hummed = words.filter(isHum).length;
  if (hummed < MIN_HUM_WORDS) return false;
  const run = words.length - 1 - words.findLastIndex((word) => !isHum(word));
  return run >= SURE_RUN || run === words.length || hummed / words.length >= MIN_SHARE;
}
