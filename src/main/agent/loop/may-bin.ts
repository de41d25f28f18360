// Which files may go to the Recycle Bin without a card: what the run itself has made, and what the person has just let go
// of. Whoever answers "Which of these three do you still need?" has been asked about the others, too.
import { statSync } from 'node:fs';
import { answersIn, questionsIn } from '../../../shared/agent/answered-task.ts';
import { ACT_WORDS } from '../../../shared/agent/safety/act-words.ts';
import { ownWords } from '../../../shared/agent/safety/leave.ts';
import { phrases } from '../../../shared/agent/safety/phrases.ts';
import { yesOrNo } from '../../../shared/agent/spoken/answers.ts';
import { type FileChange, factsOf } from '../../../shared/agent/tool-facts.ts';
import { orElse } from '../../../shared/basics/attempt.ts';
import type { UnknownRecord } from '../../../shared/basics/records.ts';
import { wholeWords } from '../../../shared/text/phrases.ts';
import { namesFile } from '../safety/named-files.ts';
import type { RunSession } from './session.ts';
import { hasSeenOthersWords, wroteBy } from './standing.ts';

const DELETES = phrases(ACT_WORDS.delete.names, ACT_WORDS.delete.anywhere);
/** "Which do you still need?" Then the answer names what stays. */
const ASKS_WHAT_STAYS =
  /\b(?:need|keep|want|stay)s?\b|(?<!\p{L})(?:[يت]?حتاج|محتاج|عايز|عاوز|تسيب|تخلي|[أا]خلي|[أا]سيب)/iu;
const EVERYTHING = wholeWords('all|both|every(?:thing)?|كل|كلهم|الاتنين');

/** Not a file that was there before and was written anew. */
function madeIt(run: RunSession, path: string): boolean {
  return wroteBy(run)(path) && orElse(() => statSync(path).birthtimeMs, 0) >= run.startedAt;
}

function hasLetGo(run: RunSession, path: string): boolean {
  const said =
    run.words.findLast(({ text, byPerson }) => byPerson && questionsIn(text).length > 0)?.text ?? '';
  const [question = '', answer = ''] = [questionsIn(said).at(-1), answersIn(said).at(-1)];
  if (hasSeenOthersWords(run) || !namesFile(question, path)) return false;
  if (!DELETES.test(`${ownWords(run.words)}\n${question}`)) return false;
  if (ASKS_WHAT_STAYS.test(question)) return !namesFile(answer, path) && !EVERYTHING.test(answer);
  return namesFile(answer, path) || yesOrNo(answer, question) === true;
}

export const mayBin =
  (run: RunSession) =>
  ({ action, path, permanent }: FileChange): boolean =>
    action === 'delete' && !permanent && (madeIt(run, path) || hasLetGo(run, path));

/** Whether a step does nothing else. */
export function onlyBins(run: RunSession, tool: string, args: UnknownRecord): boolean {
  const changes = factsOf(tool)?.changes?.(args) ?? [];
  return changes.length > 0 && changes.every(mayBin(run));
}
