// The task of the run that carries on once its question has been answered.
import { collapseSpaces } from '../text/strings.ts';

const EXCHANGE = /\n\nYou asked: "[^"\n]*"\nThe answer is: /g;

export function answeredTask(task: string, question: string, answer: string): string {
  // On one line and without quotes, so that no question can pass a part of itself off as the answer.
  const asked = collapseSpaces(question).replaceAll('"', "'");
  return `${task}\n\nYou asked: "${asked}"\nThe answer is: ${answer}`;
}

/** Without the agent's own questions, which grant it nothing. */
export function personsWords(task: string): string {
  return task.replace(EXCHANGE, '\n');
}
