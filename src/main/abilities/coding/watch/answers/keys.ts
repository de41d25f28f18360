// Turns an answer in the person's words into the keys that answer a prompt.
import type { JobQuestion } from '../../../../../shared/agent/tasks/coding-watch.ts';
import { exactly } from '../../../../../shared/agent/safety/phrases.ts';

const YES = exactly([
  'y|yes|yeah|yep|ok|okay|sure|approve|allow|go|go ahead|do it',
  'نعم|ايوه|أيوه|اه|آه|تمام|موافق|اوكي|أوكي|يلا|كمل',
]);
const NO = exactly(["n|no|nope|deny|don't|dont|do not|stop|cancel|skip|reject", 'لا|لأ|بلاش|وقف|ارفض|رفض']);
const MARKS_AT_END = /[.!?؟،,]+$/;

const TAKES_LETTER = /\(y\/n\)|\[y\/n\]|\(y\)|\(y\)es/i;
const TAKES_WORD = /[([]yes\/no|\byes\/no\b|^\W*(?:do you want|would you like|are you sure)/i;

export function yesOrNo(text: string): 'yes' | 'no' | null {
  const said = text.trim().replace(MARKS_AT_END, '').trim();
  if (YES.test(said)) return 'yes';
  return NO.test(said) ? 'no' : null;
}

function optionKey(options: readonly string[], answer: string): string | null {
  if (/^\d$/.test(answer)) return options[Number(answer) - 1] === undefined ? null : answer;
  const said = yesOrNo(answer);
  const named = options.findIndex((option) => option.toLowerCase() === answer.toLowerCase());
  const at = named < 0 && said === 'no' ? options.findIndex((option) => /^no\b/i.test(option)) : named;
  if (at >= 0) return String(at + 1);
  return said === 'yes' ? '1' : null;
}

/** Without Enter, which follows them. Null when the answer does not answer the question. */
export function keysFor(
  { kind, text, options }: Pick<JobQuestion, 'kind' | 'text' | 'options'>,
  answer: string,
): string | null {
  const said = answer.trim();
  switch (kind) {
    case 'secret':
      return null;
    case 'enter':
      return '';
    case 'text':
      return said.replace(/[\r\n]+/g, ' ') || null;
    case 'choice':
      return optionKey(options, said);
    case 'yes-no': {
      const word = yesOrNo(said);
      const isWhole = !(TAKES_LETTER.test(text) && !/\(yes\/no/i.test(text)) && TAKES_WORD.test(text);
      return word && !isWhole ? word.charAt(0) : word;
    }
  }
}
