// Measures how the user writes, by fixed rules. No text leaves the computer for it.
import { roundTo } from '../../../../shared/basics/numbers.ts';
import { cutText, firstLine } from '../../../../shared/text/cut.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { secretsIn } from '../../../agent/memory/text/classify.ts';
import { scrub } from './scrub.ts';
import { GREETING, isFranco, LAUGH, SIGN_OFF, STOP_WORDS } from './word-tables.ts';

const MAX_SAMPLES = 600;
const MAX_SAMPLE_LINES = 8;
const MAX_LINE_CHARS = 300;
const MIN_PIECES = 3;
/** Letters of each script that make a text a mixed one. */
const MIXED_FROM = 4;
/** How often a phrase is seen that counts as a favourite. */
const PHRASE_FROM = 3;

/** Whole runs of letters, which are quicker to find than each letter. */
const ARABIC_RUNS = /\p{Script=Arabic}+/gu;
const LATIN_RUNS = /\p{Script=Latin}+/gu;
const EMOJI = /\p{Extended_Pictographic}/gu;
const WORDS = /[\p{L}\p{N}']+/gu;
const BETWEEN_SENTENCES = /(?<=[.!?؟…])\s+|[\r\n]+/;
const FIRST_LETTER = /\p{L}/u;

export interface VoiceSample {
  text: string;
  source: 'interview' | 'dictation' | 'sent-mail';
  /** The kind of program that it was written in, such as "email" or "terminal". */
  surface?: string;
}

/** Shares go from 0 to 1. */
export interface VoiceProfile {
  texts: number;
  words: number;
  /** Of all letters: in Arabic script, in Latin words, and in Arabic words written with Latin letters. */
  arabic: number;
  latin: number;
  franco: number;
  /** Of the texts that mix scripts. */
  mixed: number;
  wordsPerSentence: number;
  lowercaseStarts: number;
  emojiPer100Words: number;
  topEmoji: string[];
  exclamationsPerSentence: number;
  questionShare: number;
  ellipsis: boolean;
  laughs: string[];
  greetings: string[];
  signOffs: string[];
  phrases: string[];
  /** Lines of the user's own. */
  samples: string[];
}

class Tally {
  readonly #counts = new Map<string, number>();

  add(entry: string): void {
    this.#counts.set(entry, (this.#counts.get(entry) ?? 0) + 1);
  }

  has(entry: string, atLeast: number): boolean {
    return (this.#counts.get(entry) ?? 0) >= atLeast;
  }

  /** The most frequent, which were seen at least `atLeast` times. */
  top(length: number, atLeast = 2): string[] {
    return Array.from(this.#counts.entries().filter(([, count]) => count >= atLeast))
      .sort(([one, ones], [other, others]) => others - ones || (one < other ? -1 : 1))
      .slice(0, length)
      .map(([entry]) => entry);
  }
}

function wordsOf(text: string): string[] {
  return text.toLowerCase().match(WORDS) ?? [];
}

function lettersIn(text: string, runs: RegExp): number {
  return (text.match(runs) ?? []).reduce((sum, run) => sum + run.length, 0);
}

/**
 * Pairs and triples of neighbours. A frequent one consists of frequent words, and a frequent triple begins with a
 * frequent pair, so the many others need not be counted.
 */
function favouritePhrases(texts: readonly (readonly string[])[]): string[] {
  const words = new Tally();
  for (const text of texts) for (const word of text) words.add(word);
  const isRare = (word = '') => !words.has(word, PHRASE_FROM);

  const phrases = new Tally();
  const pairs: { pair: string; third: string | undefined }[] = [];
  for (const text of texts) {
    for (const [at, second] of text.entries()) {
      const first = text[at - 1] ?? '';
      if (isRare(first) || isRare(second) || (STOP_WORDS.has(first) && STOP_WORDS.has(second))) continue;
      const pair = `${first} ${second}`;
      phrases.add(pair);
      pairs.push({ pair, third: text[at + 1] });
    }
  }
  for (const { pair, third = '' } of pairs)
    if (!isRare(third) && !STOP_WORDS.has(third) && phrases.has(pair, PHRASE_FROM))
      phrases.add(`${pair} ${third}`);
  return phrases.top(10, PHRASE_FROM);
}

const share = (part: number, whole: number, decimals = 2) => roundTo(part / (whole || 1), decimals);

class VoiceMeter {
  #texts = 0;
  #words = 0;
  #arabic = 0;
  #latin = 0;
  #mixed = 0;
  #latinWords = 0;
  #francoWords = 0;
  #sentences = 0;
  #sentenceWords = 0;
  #letteredStarts = 0;
  #lowercaseStarts = 0;
  #exclamations = 0;
  #questions = 0;
  #ellipses = 0;
  #emojis = 0;
  readonly #emoji = new Tally();
  readonly #laughs = new Tally();
  readonly #greetings = new Tally();
  readonly #signOffs = new Tally();
  readonly #phraseWords: string[][] = [];

  read(text: string, hasSecret: boolean): void {
    const words = wordsOf(text);
    this.#texts++;
    this.#words += words.length;
    this.#readScripts(text, words);
    for (const sentence of text.split(BETWEEN_SENTENCES)) this.#readSentence(sentence.trim());
    if (/\.{3}|…/.test(text)) this.#ellipses++;
    for (const [emoji] of text.matchAll(EMOJI)) {
      this.#emojis++;
      this.#emoji.add(emoji);
    }
    for (const [laugh] of text.matchAll(LAUGH))
      this.#laughs.add(laugh.toLowerCase().replace(/^(?:ha){3,}$/, 'hahaha'));
    this.#readEnds(text);
    // What stands around a password must not become a favourite phrase.
    if (!hasSecret) this.#phraseWords.push(words.filter((word) => word.length > 1));
  }

  #readScripts(text: string, words: readonly string[]): void {
    const arabic = lettersIn(text, ARABIC_RUNS);
    const latin = lettersIn(text, LATIN_RUNS);
    this.#arabic += arabic;
    this.#latin += latin;
    if (Math.min(arabic, latin) >= MIXED_FROM) this.#mixed++;
    const inLatin = words.filter((word) => /[a-z]/.test(word));
    this.#latinWords += inLatin.length;
    this.#francoWords += inLatin.filter(isFranco).length;
  }

  #readSentence(sentence: string): void {
    if (sentence.length <= 1) return;
    this.#sentences++;
    this.#sentenceWords += wordsOf(sentence).length;
    const first = FIRST_LETTER.exec(sentence)?.[0] ?? '';
    if (/[a-z]/i.test(first)) this.#letteredStarts++;
    if (/[a-z]/.test(first)) this.#lowercaseStarts++;
    if (sentence.endsWith('!')) this.#exclamations++;
    if (/[?؟]$/.test(sentence)) this.#questions++;
  }

  #readEnds(text: string): void {
    const greeting = GREETING.exec(cutText(firstLine(text), 30).trim())?.[0];
    if (greeting) this.#greetings.add(greeting.toLowerCase());
    const signOff = SIGN_OFF.exec(text.slice(-40))?.[0].replace(/[\s.!,]+$/, '');
    if (signOff) this.#signOffs.add(signOff.toLowerCase());
  }

  profile(samples: string[]): VoiceProfile {
    const letters = this.#arabic + this.#latin || 1;
    const latin = this.#latin / letters;
    const franco = this.#francoWords / (this.#latinWords || 1);
    return {
      texts: this.#texts,
      words: this.#words,
      arabic: share(this.#arabic, letters),
      latin: roundTo(latin * (1 - franco), 2),
      franco: roundTo(latin * franco, 2),
      mixed: share(this.#mixed, this.#texts),
      wordsPerSentence: share(this.#sentenceWords, this.#sentences, 1),
      lowercaseStarts: share(this.#lowercaseStarts, this.#letteredStarts),
      emojiPer100Words: share(this.#emojis * 100, this.#words, 1),
      topEmoji: this.#emoji.top(5),
      exclamationsPerSentence: share(this.#exclamations, this.#sentences),
      questionShare: share(this.#questions, this.#sentences),
      ellipsis: this.#texts > 0 && this.#ellipses / this.#texts >= 0.1,
      laughs: this.#laughs.top(3),
      greetings: this.#greetings.top(3),
      signOffs: this.#signOffs.top(3),
      phrases: favouritePhrases(this.#phraseWords),
      samples,
    };
  }
}

const NOT_PROSE = ['code', 'terminal'];

/** Whether a text that was not written for the interview shows how the user writes. */
function isTelling({ text, surface = '' }: VoiceSample): boolean {
  const words = wordsOf(text).length;
  return words >= 6 && words <= 45 && !NOT_PROSE.includes(surface);
}

function sampleLines(samples: readonly VoiceSample[]): string[] {
  const ofInterview = samples.filter(({ source }) => source === 'interview');
  const others = samples.filter(({ source }) => source !== 'interview');
  const lines = new Set<string>();
  for (const sample of [...ofInterview, ...others]) {
    if (lines.size === MAX_SAMPLE_LINES) break;
    if (sample.source !== 'interview' && !isTelling(sample)) continue;
    const line = cutText(scrub(sample.text), MAX_LINE_CHARS);
    if (line) lines.add(line);
  }
  return [...lines];
}

export function measureVoice(given: readonly VoiceSample[]): VoiceProfile {
  const samples = given
    .map((sample) => ({ ...sample, text: sample.text.trim() }))
    .filter(({ text }) => splitWords(text).length >= MIN_PIECES)
    .slice(0, MAX_SAMPLES)
    .map((sample) => ({ ...sample, hasSecret: secretsIn(sample.text) !== null }));
  const meter = new VoiceMeter();
  for (const { text, hasSecret } of samples) meter.read(text, hasSecret);
  return meter.profile(sampleLines(samples.filter(({ hasSecret }) => !hasSecret)));
}
