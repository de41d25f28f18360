// Whether "yes" can answer a question, and the answers that stand ready for a press.
import { isRtl } from './direction.ts';

const ASKS_FOR_MORE =
  /^(?:(?:and|so|for|to|by|on|in|at|with|from|until) )?(?:who|whom|whose|what|which|when|where|why|how)\b/i;
/** Also with the little words that Arabic puts before it. */
const ASKS_FOR_MORE_AR =
  /^(?:(?:و|ف|ل|ب|من|في|على|إلى|مع) ?)?(?:من|مين|ما|ماذا|متى|امتى|إمتى|أين|اين|فين|وين|كيف|إزاي|ازاي|لماذا|ليه|كم|كام|أي|أيّ|إيه|ايه)(?=\s)/;
/** «أحفظه فين؟» */
const ASKS_LAST_AR = /(?<=\s)(?:مين|امتى|إمتى|فين|وين|إزاي|ازاي|ليه|كام|إيه|ايه)\s*[؟?]?$/;
const OFFERS_A_CHOICE = /\bor\b|(?<!\S)(?:أم|أو|او|ولا|ولّا|والا)(?!\S)/i;

/** After the last sentence before it, or the last dash. */
const LAST_QUESTION = /(?:^|[.!:\n؟?—–])([^.!:\n؟?—–]+)[؟?]["”»)\s]*$/;
const CLAUSES = /[,،;؛]\s*/;

export function isOpenQuestion(text: string): boolean {
  const asked = text.trim();
  return ASKS_FOR_MORE.test(asked) || ASKS_FOR_MORE_AR.test(asked) || ASKS_LAST_AR.test(asked);
}

/** It has neither a question word nor an "or". */
function takesYesOrNo(question: string): boolean {
  return !OFFERS_A_CHOICE.test(question) && !question.split(CLAUSES).some(isOpenQuestion);
}

/** For the question that the text ends with: the choices that came with it, or else a yes and a no in its language. */
export function readyAnswers(text: string, choices?: readonly string[] | null): readonly string[] {
  if (choices && choices.length > 0) return choices;
  const question = LAST_QUESTION.exec(text.trimEnd())?.[1];
  if (question === undefined || !takesYesOrNo(question)) return [];
  return isRtl(question) ? ['نعم', 'لا'] : ['Yes', 'No'];
}
