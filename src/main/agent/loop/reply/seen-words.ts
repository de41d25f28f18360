// A click on "Send" shows that it was clicked. That something was sent is shown by what the page says afterwards: the
// model names the words, and they are looked for in what this run has seen since.
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { addEvidence, type GoalCriterion } from '../../reasoning/goal/goal.ts';
import { settle } from '../../reasoning/goal/verdict.ts';
import { admitsGap } from '../../reasoning/outcome/outcome.ts';
import type { RunSession } from '../session.ts';
import { observesOnly } from '../standing.ts';

const MIN_LETTERS = 4;

const plain = (text: string) => collapseSpaces(text).toLowerCase();

function seenSince({ history, seen, sentBy }: RunSession): string {
  const looks = history
    .filter(({ step, action, args }) => step > (sentBy?.number ?? 0) && observesOnly(action, args))
    .map(({ detail }) => detail);
  return plain([sentBy?.after, ...looks, seen.page, seen.screen].join('\n'));
}

/** Takes the words for proof when they came up only after the click. */
export function takeSeenWords(run: RunSession, quoted: string): void {
  const { goal, sentBy, steps } = run;
  const words = plain(quoted).replace(/^["'“«\s]+|["'”»\s.]+$/g, '');
  const letters = words.match(/\p{L}/gu) ?? [];
  if (!sentBy || letters.length < MIN_LETTERS || plain(sentBy.before).includes(words)) return;
  if (!seenSince(run).includes(words)) return;
  const claim = `"${words}" shows after ${sentBy.action}`;
  addEvidence(goal, { claim, source: 'dom', proves: 'sent', at: steps.length });
  settle(goal);
}

/** Something on the screen has said that it went through. */
export const wasSeenToGo = ({ goal }: RunSession): boolean =>
  goal.evidence.some(({ source, proves }) => source === 'dom' && proves === 'sent');

/** The condition for which there is nothing but a click. */
function onlyClicked({ goal, sentBy }: RunSession): GoalCriterion | undefined {
  return sentBy
    ? goal.criteria.find(({ proof, status }) => proof?.kind === 'sent' && status !== 'met')
    : undefined;
}

/** Asks for the words once. After that the answer stands, but as something that nobody could confirm. */
export function sendingUnshown(run: RunSession, answer: string, mayAsk: boolean): string | null {
  const criterion = onlyClicked(run);
  if (!criterion) return null;
  if (!admitsGap(answer) && mayAsk)
    return (
      `NOT SHOWN YET: ${criterion.text}. ${run.sentBy?.action} changed the screen, which is no proof of it. Do NOT send it again. ` +
      'If the screen says that it went, say done again, and give its exact words: {"done":"…","seen":"Thank you for your message"}. If it does not, tell the user what it shows.'
    );
  criterion.status = 'blocked';
  criterion.note = `nothing but ${run.sentBy?.action} was seen`;
  run.mayHaveSent = true;
  return null;
}
