// The closing words of a run that did not finish: what it has to show, and where it was left.
import { stopSummary } from '../../reasoning/limits/stop-summary.ts';
import { endedBy, type Ending } from '../flow.ts';
import { researchLink } from '../links.ts';
import type { RunSession } from '../session.ts';
import { doneTodo, lastProblem, openTodo, provedConditions, unprovedConditions } from '../standing.ts';

const NOTES_SHOWN = 3;
const OPEN_ITEMS_SHOWN = 3;
const SENDING_TOOL = /\.(?:send|post|reply)$/;
const PRESSED_SEND = /\b(?:click|press|tap)\w*\b.*\b(?:send|post|reply|submit)\b/i;

function findings(run: RunSession): string {
  const found = researchLink.current?.foundSoFar(run);
  return found ? `Here is what I found before that:\n${found}` : '';
}

function latestNotes(lead: string, { notes }: RunSession): string {
  return notes.length > 0 ? `${lead} ${notes.slice(-NOTES_SHOWN).join(' ')}` : '';
}

function todoLines(run: RunSession): string[] {
  const done = doneTodo(run);
  const open = openTodo(run);
  if (done.length === 0) return [];
  const left =
    open.slice(0, OPEN_ITEMS_SHOWN).join(', ') + (open.length > OPEN_ITEMS_SHOWN ? ', and more' : '');
  return [`I did get: ${done.join(', ')}.`, left && `Still to do: ${left}.`];
}

/** So that a message is not sent twice. */
function sendWarning({ steps }: RunSession): string {
  const last = steps.findLast(({ ok }) => ok);
  if (!last || !(SENDING_TOOL.test(last.tool) || PRESSED_SEND.test(last.summary))) return '';
  return `The last thing I did was: ${last.summary}. Check that it went through before sending it again.`;
}

/** After a failure of the model. */
export function stopped(run: RunSession, text: string, { invitesAdvice = true } = {}): Ending {
  const report = [
    findings(run),
    ...todoLines(run),
    sendWarning(run),
    latestNotes('What I found:', run),
    lastProblem(run),
  ]
    .filter(Boolean)
    .join(' ');
  const invitation = invitesAdvice ? 'Tell me what to try differently and I will pick it up from here.' : '';
  return endedBy(`${text.trim()} ${report || invitation}`.trim());
}

/** At a limit that allows no more. */
export function hardStop(run: RunSession, text: string): Ending {
  run.progress.hitLimit = true;
  const facts = {
    todo: run.todo,
    steps: run.steps,
    proved: provedConditions(run),
    unproved: unprovedConditions(run),
  };
  return endedBy(
    [stopSummary(text, facts), findings(run), latestNotes('What I wrote down:', run)]
      .filter(Boolean)
      .join(' '),
  );
}
