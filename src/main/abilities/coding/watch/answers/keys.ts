// Turns an answer in the person's words into the keys that answer a prompt.
import type { JobQuestion } from '../../../../../shared/agent/tasks/coding-watch.ts';
import { yesOrNo } from '../../../../../shared/agent/spoken/answers.ts';

const TAKES_LETTER = /\(y\/n\)|\[y\/n\]|\(y\)|\(y\)es/i;
const TAKES_WORD = /[([]yes\/no|\byes\/no\b|^\W*(?:do you want|would you like|are you sure)/i;

function optionKey(options: readonly string[], answer: string, question: string): string | null {
  if (/^\d$/.test(answer)) return options[Number(answer) - 1] === undefined ? null : answer;
  const said = yesOrNo(answer, question);
  const named = options.findIndex((option) => option.toLowerCase() === answer.toLowerCase());
  const at = named < 0 && said === false ? options.findIndex((option) => /^no\b/i.test(option)) : named;
  if (at >= 0) return String(at + 1);
  return said ? '1' : null;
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
      return optionKey(options, said, text);
    case 'yes-no': {
      const agreed = yesOrNo(said, text);
      if (agreed === null) return null;
      const word = agreed ? 'yes' : 'no';
      const isWhole = !(TAKES_LETTER.test(text) && !/\(yes\/no/i.test(text)) && TAKES_WORD.test(text);
      return isWhole ? word : word.charAt(0);
    }
  }
}
