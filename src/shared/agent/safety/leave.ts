// Whether words give the agent leave to go ahead unasked. Only those that the person said or typed themselves do: a page, a
// mail or an earlier run may have worded everything else.
import { personsWords } from '../answered-task.ts';
import { approvalFromWords, grantsPermission } from './request-words.ts';

export interface RequestWords {
  text: string;
  /** The person said or typed them, for this request. */
  byPerson: boolean;
}

/** "all": to do everything unasked. "deletes": to delete what the request names. */
export type Leave = 'all' | 'deletes';

/** What they hold of the person's own, without the agent's questions and the names of files. */
export function ownWords(words: readonly RequestWords[]): string {
  return words.flatMap(({ text, byPerson }) => (byPerson ? personsWords(text) : [])).join('\n');
}

export function givesLeave(leave: Leave, ...words: RequestWords[]): boolean {
  const said = ownWords(words);
  return leave === 'all' ? approvalFromWords(said) === 'all' : grantsPermission(said);
}
