// Answering a question of the Wrap. Some answers teach what a phrase means.
import { randomUUID } from 'node:crypto';
import { yesOrNo } from '../../../../shared/agent/spoken/answers.ts';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import type { Wrap, WrapQuestion } from '../../../../shared/meetings/wrap.ts';
import { openingWords } from '../../../../shared/text/phrases.ts';
import { saveGlossary } from '../store/people.ts';
import { updateWrap } from './open-wrap.ts';

const NO = openingWords('no|nope|not really');
const YES = openingWords("yes|yep|yeah|correct|right|that'?s right");
const FIRST_WORD = /^[\p{L}\p{M}]*/u;
/** 'Is "ARR" annual revenue?': what follows the phrase is its meaning. */
const UP_TO_QUOTED = /^[^"]*"[^"]*"\s*/;

/** "Yes it is", "No idea", «أيوة هو»: how an answer begins says whether it agrees. Null for one that is the meaning itself. */
function agreement(answer: string): boolean | null {
  if (NO.test(answer)) return false;
  return YES.test(answer) || yesOrNo(FIRST_WORD.exec(answer)?.[0] ?? '');
}

function meaningIn(question: WrapQuestion, answer: string): string {
  const agreed = agreement(answer);
  if (!answer || agreed === false) return '';
  if (!agreed) return answer;
  // Without a quoted phrase the question names no meaning to agree with.
  const asked = fillPlaceholders(question.text);
  if (!UP_TO_QUOTED.test(asked)) return '';
  return asked.replace(UP_TO_QUOTED, '').replace(/\?$/, '').trim();
}

export function answerQuestion(wrap: Wrap, questionId: string, text: string): Wrap {
  const question = wrap.questions.find(({ id }) => id === questionId);
  if (!question) return wrap;
  const answer = text.trim();
  const meaning = question.learns?.phrase ? meaningIn(question, answer) : '';
  if (question.learns && meaning)
    saveGlossary({
      id: randomUUID(),
      phrase: question.learns.phrase,
      meaning,
      sourceMeetingId: wrap.meetingId,
      confirmedByUser: true,
      createdAt: new Date().toISOString(),
    });
  const questions = wrap.questions.map((each) => (each === question ? { ...question, answer } : each));
  return updateWrap({ ...wrap, questions });
}
