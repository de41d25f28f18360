// Tells silence and noise from a request, before a model call is spent on it, and holds the model to the same line.
import { cutText } from '../../../../shared/text/cut.ts';
import { either, wholeText } from '../../../../shared/text/phrases.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { stripForeignScripts } from '../../../speech/transcription/artefacts/foreign-scripts.ts';
import {
  isAllHallucination,
  isStockCaption,
} from '../../../speech/transcription/artefacts/hallucinations.ts';

const QUOTED_CHARS = 40;
const NUDGE_CHARS = 300;
const MIN_SENTENCE_WORDS = 2;
const LETTER = /\p{L}/u;
const WORD = /\p{L}[\p{L}\p{M}]*/gu;

const GREETING = either('hey|hi|hello|ok|okay|yo|ya|يا|هاي');
/** The name, and what recognisers make of it. An apostrophe has become a blank by now. */
const APP_NAME = either(
  String.raw`(?:dor|door|dore|dour)\s?(?:vane|vain|vein|vayne|van)\s?s?`,
  'دورفين|دورفان|دورفاين|دورڤين|دورڤان',
);
const NAME_ALONE = wholeText(`(?:${GREETING} )?${APP_NAME}`);

function isNameAlone(text: string): boolean {
  return NAME_ALONE.test(collapseSpaces(text.normalize('NFKC').replace(/[\p{P}\p{S}]+/gu, ' ')));
}

function isAllForeign(text: string, scripts: ReadonlySet<string>): boolean {
  const { text: left, removed } = stripForeignScripts(text, scripts);
  return removed.length > 0 && !LETTER.test(left);
}

/** Why a line is no request, or null when it is one. `scripts` are the alphabets that the user dictates in. */
export function nonRequestReason(
  line: string,
  { scripts, typed = false }: { scripts?: ReadonlySet<string>; typed?: boolean } = {},
): string | null {
  const text = line.trim();
  const quoted = `("${cutText(text, QUOTED_CHARS)}")`;
  if (!text) return 'nothing was said';
  if (!LETTER.test(text)) return 'no words, only punctuation';
  if (isNameAlone(text)) return "the wake word or the app's name on its own";
  // Typed words are never misheard.
  if (typed) return null;
  if (isStockCaption(text)) return `a stock caption the recogniser produces on silence ${quoted}`;
  if (isAllHallucination(text)) return `speech-recognition noise ${quoted}`;
  if (scripts?.size && isAllForeign(text, scripts))
    return `a line in an alphabet you do not dictate in ${quoted}`;
  return null;
}

export function noRequestLine(arabic: boolean, typed = false): string {
  if (typed) return arabic ? 'لم أجد في ذلك طلبًا.' : 'I found no request in that.';
  return arabic ? 'لم أسمع طلبًا.' : "I didn't hear a request.";
}

const HEARD_NOTHING = new RegExp(
  String.raw`^\s*` +
    either(
      String.raw`i did\s*(?:not|n'?t) (?:hear|catch|get) (?:a|any) request`,
      '(?:لم أسمع|ما سمعتش) (?:أي )?طلب',
    ),
  'i',
);

/** Whether the model's answer says that it heard no request, although a sentence was spoken. */
export function refusesSpokenRequest(answer: string, spoken: string): boolean {
  const words = spoken.match(WORD)?.length ?? 0;
  return HEARD_NOTHING.test(answer) && words >= MIN_SENTENCE_WORDS && nonRequestReason(spoken) === null;
}

export function misheardRequestNudge(spoken: string): string {
  return (
    `NOT NOISE. The user said: "${cutText(spoken.trim(), NUDGE_CHARS)}"\n\n` +
    'That sentence has content, so it is not the silence or noise the "no request" answer is for. ' +
    'It came through speech recognition and one word may be wrong: for an Arabic speaker "play" is often heard as "believe" or "blay". ' +
    'Take the most likely reading, using what you know about the user and what is on their screen, and carry it out; say in "done" what you took it to mean. ' +
    'If two readings are really different and the wrong one would send, buy, post or delete something, "ask" once with the readings as "options". ' +
    'Never tell the user to say it again.'
  );
}
