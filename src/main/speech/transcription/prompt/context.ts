// The prompt that biases the recogniser's spelling and style: terms, the words so far, and a primer for Arabic.
import { asString } from '../../../../shared/basics/records.ts';
import { SCRIPT_TESTS } from '../../../../shared/language/scripts.ts';
import { lettersAndDigits } from '../../../../shared/text/letters.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { FLAGS } from '../../../core/machine/flags.ts';
import type { DictationClip } from '../clip.ts';

const ASR_CONTEXT_LIMITS = { tailChars: 100, totalChars: 850 };
const PIECE_CONTEXT_ON = false;
const PIECE_CONTEXT_MIN_MS = 3000;
const ARABIC_SCRIPT_LANGUAGES = ['ar', 'fa', 'ur'];

/** Egyptian Arabic with English words in it, so that the recogniser keeps the dialect and the Latin letters. */
export const ARABIC_PRIMER =
  'طب يا جماعة، إحنا هنعمل الـ meeting بكرة، ماشي؟ تمام، هبعتلكم الـ link على الـ email.';

type PromptSource = Pick<DictationClip, 'asrPrompt' | 'keyterms' | 'runningTranscript'>;

export interface AsrContext {
  prompt: string;
  /** The terms that fitted. */
  keyterms: string[];
  bytes: number;
}

/** As many whole words from the end of the text as fit. */
function lastWords(text: string, limit: number): string {
  const flat = collapseSpaces(text);
  if (flat.length <= limit) return flat;
  const boundary = flat.indexOf(' ', flat.length - limit - 1);
  return boundary < 0 ? '' : flat.slice(boundary + 1);
}

/** A term such as "zzz" sets the recogniser looping. */
function isOneCharacterRepeated(term: string): boolean {
  return /^(.)\1{2,}$/u.test(lettersAndDigits(term));
}

function usableTerms(terms: readonly unknown[]): string[] {
  const byKey = new Map<string, string>();
  for (const term of terms.map((value) => collapseSpaces(asString(value)))) {
    const key = term.toLowerCase();
    if (term && !isOneCharacterRepeated(term) && !byKey.has(key)) byKey.set(key, term);
  }
  return [...byKey.values()];
}

function leadOf(terms: readonly string[]): string {
  return terms.length > 0 ? `${terms.join(', ')}.` : '';
}

export function buildAsrContext(
  runningText: string,
  terms: readonly unknown[],
  limits: Partial<typeof ASR_CONTEXT_LIMITS> = {},
): AsrContext {
  const { tailChars, totalChars } = { ...ASR_CONTEXT_LIMITS, ...limits };
  const tail = lastWords(runningText, Math.min(tailChars, totalChars));
  const room = totalChars - (tail ? tail.length + 1 : 0);
  const keyterms = usableTerms(terms);
  while (keyterms.length > 0 && leadOf(keyterms).length > room) keyterms.pop();
  const prompt = `${leadOf(keyterms)} ${tail}`.trim();
  return { prompt, keyterms, bytes: Buffer.byteLength(prompt) };
}

function asrPromptWithoutPrimer({
  asrPrompt = '',
  keyterms = [],
  runningTranscript = '',
}: PromptSource): string {
  const given = asrPrompt.trim();
  if (!FLAGS.segmenting || (keyterms.length === 0 && !runningTranscript.trim())) return given;
  const context = buildAsrContext(runningTranscript, keyterms).prompt;
  // With terms, the given prompt is those same terms, and the context has them already.
  if (keyterms.length > 0 || !given) return context || given;
  const both = `${given} ${context}`.trim();
  return both.length <= ASR_CONTEXT_LIMITS.totalChars ? both : context;
}

function withArabicPrimer(prompt: string): string {
  const limit = ASR_CONTEXT_LIMITS.totalChars;
  const flat = collapseSpaces(prompt);
  if (flat.includes(ARABIC_PRIMER)) return flat;
  return `${ARABIC_PRIMER} ${lastWords(flat, limit - ARABIC_PRIMER.length - 1)}`.trim().slice(0, limit);
}

export function asrPromptFor(clip: PromptSource, primed = false): string {
  const prompt = asrPromptWithoutPrimer(clip);
  return primed ? withArabicPrimer(prompt) : prompt;
}

/** The end of the previous piece, as context for the next. One in another script would pull the reading with it. */
export function previousPieceTail(
  text: string,
  options: { enabled?: boolean; language: string | null | undefined; durationMs: number },
): string {
  const { enabled = PIECE_CONTEXT_ON, durationMs } = options;
  const language = options.language?.trim().toLowerCase();
  if (!enabled || !language || durationMs < PIECE_CONTEXT_MIN_MS) return '';
  const tail = lastWords(text, ASR_CONTEXT_LIMITS.tailChars);
  const inArabic = SCRIPT_TESTS.Arabic.test(tail);
  const suits = ARABIC_SCRIPT_LANGUAGES.includes(language)
    ? inArabic
    : !inArabic && SCRIPT_TESTS.Latin.test(tail);
  return suits ? tail : '';
}
