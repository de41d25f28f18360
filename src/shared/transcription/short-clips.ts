// Very short recordings are where a recogniser invents text. These rules pin, prompt and judge them.
import { clamp } from '../basics/numbers.ts';
import { SECOND_MS } from '../basics/time.ts';
import { trimEndOf } from '../text/spacing.ts';
import { splitWords } from '../text/strings.ts';

export const SHORT_CLIP_MS = 3000;
const HABIT_PIN_MS = 5000;
const MAX_WORDS_PER_SECOND = 8;
const LEAST_WORD_BUDGET = 4;
const PROMPT_CHARS_PER_SECOND = 60;
const MAX_PROMPT_CHARS = 700;
const SHORT_CLIP_PROMPT_CHARS = 180;
/** A prompt is cut back to a comma or a space only when more than this is left. */
const LEAST_CUT_PROMPT_CHARS = 20;
const MAX_SNAPPED_WORDS = 3;

/** A space stands for any run of white space. */
const SILENCE_PHRASES = [
  'thanks?(?: you)?(?: for watching)?',
  'thank you very much',
  'please subscribe',
  "(?:don't forget to )?(?:like and )?subscribe",
  'see you (?:next time|in the next video)',
  'bye|you',
  String.raw`\[?\s*(?:music|applause|silence|blank_audio|inaudible|laughter|sound)\s*\]?`,
  String.raw`\(\s*(?:(?:upbeat |soft )?music|applause|silence)\s*\)`,
  'merci|gracias|vielen dank|tack|obrigado',
];
const SHORT_CLIP_ARTIFACTS = new RegExp(
  String.raw`^(?:(?:${SILENCE_PHRASES.join('|').replaceAll(' ', String.raw`\s+`)})[.!]?|\.)$`,
  'i',
);

const SPOKEN_A = '(?:e+|a+|ay|ei)';
const SPOKEN_I = String.raw`(?:[bdh]?o+[iy]|i+|[\s.,!-]+(?:o+[iy]|i+|eye))`;
const SPOKEN_AI = new RegExp(String.raw`^${SPOKEN_A}${SPOKEN_I}[\s.!?…]*$`, 'i');

/** A duration of 0 means unknown, and such a clip is not short. */
function isShort(durationMs: number): boolean {
  return durationMs > 0 && durationMs < SHORT_CLIP_MS;
}

function maxWordsForClip(durationMs: number): number {
  return Math.max(LEAST_WORD_BUDGET, Math.ceil((durationMs / SECOND_MS) * MAX_WORDS_PER_SECOND));
}

/** True for a text that is, as a whole, what a recogniser writes for silence. */
export function isSilenceArtifact(text: string): boolean {
  return SHORT_CLIP_ARTIFACTS.test(text.trim());
}

export function shortClipVerdict(
  text: string,
  durationMs: number,
  heardSpeech: boolean,
): { drop: boolean; reason: string } {
  const kept = { drop: false, reason: '' };
  if (!isShort(durationMs)) return kept;
  const words = splitWords(text).length;
  const budget = maxWordsForClip(durationMs);
  if (words > budget) {
    const reason = `${words} words came back from ${Math.round(durationMs)}ms of audio, which cannot hold more than ${budget} — the recogniser wrote this rather than heard it`;
    return { drop: true, reason };
  }
  if (heardSpeech || !isSilenceArtifact(text)) return kept;
  const reason = `"${text.trim()}" is what Whisper returns for silence, and no speech was detected in this clip`;
  return { drop: true, reason };
}

/** The language to tell the recogniser, or the empty text to let it detect one. */
export function pinForShortClip(
  enabled: readonly string[],
  durationMs: number,
  forced: string,
  habit = '',
): string {
  if (forced) return forced;
  if (isShort(durationMs) && enabled.length === 1) return enabled[0] ?? '';
  return durationMs > 0 && durationMs < HABIT_PIN_MS && enabled.includes(habit) ? habit : '';
}

/** A long prompt before a short clip gets read back in place of the speech. */
function promptBudgetFor(durationMs: number): number {
  if (!isShort(durationMs)) return MAX_PROMPT_CHARS;
  const budget = Math.round((durationMs / SECOND_MS) * PROMPT_CHARS_PER_SECOND);
  return clamp(budget, PROMPT_CHARS_PER_SECOND, MAX_PROMPT_CHARS);
}

export function trimPromptForClip(prompt: string, durationMs: number): string {
  const whole = prompt.trim();
  const budget = promptBudgetFor(durationMs);
  if (whole.length <= budget) return whole;
  const cut = whole.slice(0, budget);
  const boundary = Math.max(cut.lastIndexOf(','), cut.lastIndexOf(' '));
  const kept = trimEndOf(boundary > LEAST_CUT_PROMPT_CHARS ? cut.slice(0, boundary) : cut, /[\s,.]/);
  return kept && `${kept}.`;
}

export function shortClipPrompt(keyterms: readonly string[], maximum = SHORT_CLIP_PROMPT_CHARS): string {
  const taken = new Map<string, string>();
  for (const term of keyterms.map((keyterm) => keyterm.trim())) {
    if (!term || taken.has(term.toLowerCase())) continue;
    if ([...taken.values(), term].join(', ').length > maximum) break;
    taken.set(term.toLowerCase(), term);
  }
  return [...taken.values()].join(', ');
}

/** Said alone, the two letters come back as "A.I.", "a eye" or "eboy". */
export function snapShortClip(text: string, durationMs: number): { text: string; snapped: boolean } {
  const said = text.trim();
  const snapped =
    isShort(durationMs) &&
    said !== 'AI' &&
    splitWords(said).length <= MAX_SNAPPED_WORDS &&
    (/^ai[!?]?$/i.test(said.replaceAll('.', '')) || SPOKEN_AI.test(said));
  return { text: snapped ? 'AI' : text, snapped };
}
