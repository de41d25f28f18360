// Answering a question of the Wrap. Some answers teach what a phrase means.
import { randomUUID } from 'node:crypto';
import { yesOrNo } from '../../../../shared/agent/spoken/answers.ts';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import type { Wrap, WrapQuestion } from '../../../../shared/meetings/wrap.ts';
import { saveGlossary } from '../store/people.ts';
import { updateWrap } from './open-wrap.ts';

/** "Yes, that is it": only the first words agree or disagree. */
const FIRST_WORDS = /^[^.,;!?،؛؟]*/;
/** 'Is "ARR" annual revenue?': what follows the phrase is its meaning. */
const UP_TO_QUOTED = /^[^"]*"[^"]*"\s*/;

function meaningIn(question: WrapQuestion, answer: string): string {
  const agreed = yesOrNo(FIRST_WORDS.exec(answer)?.[0] ?? '');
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
