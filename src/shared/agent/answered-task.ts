// The task of the run that carries on once its question has been answered.
import { collapseSpaces, escapeRegExp } from '../text/strings.ts';
import { taskWithoutFolder } from './folder-opening.ts';
import { GIVEN_FILES, SENT_FILE, SENT_FILES } from './given-files.ts';

const EXCHANGE = /\n\nYou asked: "[^"\n]*"\nThe answer is: /g;
/** To the end of what came before the first answer, as a file's name can hold a line break. */
const FILES = new RegExp(
  String.raw`\n(?:${[GIVEN_FILES, SENT_FILE, SENT_FILES].map(escapeRegExp).join('|')})\n[^]*?(?=\n\nYou asked: "|$)`,
  'g',
);

export function answeredTask(task: string, question: string, answer: string): string {
  // On one line and without quotes, so that no question can pass a part of itself off as the answer.
  const asked = collapseSpaces(question).replaceAll('"', "'");
  return `${task}\n\nYou asked: "${asked}"\nThe answer is: ${answer}`;
}

/** What the person has answered, oldest first. */
export function answersIn(task: string): string[] {
  return task.split(EXCHANGE).slice(1);
}

/** As lists name it: what the person asked for, without what came up on the way. */
export function askedFor(task: string | null | undefined): string {
  return taskWithoutFolder(task).split(EXCHANGE, 1)[0] ?? '';
}

/** What the person said last. */
export function lastWords(task: string): string {
  return taskWithoutFolder(answersIn(task).at(-1) ?? task);
}

/** Without the agent's own questions, whose words say nothing of what is wanted. */
export function withoutQuestions(task: string): string {
  return task.replace(EXCHANGE, '\n');
}

/** Without the agent's own questions and the names of files, which others choose. Neither grants anything. */
export function personsWords(task: string): string {
  return withoutQuestions(task.replace(FILES, ''));
}
