// The closing words of a run that did not finish: what it has to show, and where it was left.
import { classifyAction } from '../../safety/action-class.ts';
import { MAYBE_DONE_CODE } from '../../tools/failure.ts';
import { joinNotes } from '../channels.ts';
import { listed, stopSummary } from '../../reasoning/limits/stop-summary.ts';
import { endedBy, type Ending } from '../flow.ts';
import { researchLink } from '../links.ts';
import type { RunSession } from '../session.ts';
import {
  doneTodo,
  lastProblem,
  observesOnly,
  openTodo,
  provedConditions,
  unprovedConditions,
} from '../standing.ts';

const NOTES_SHOWN = 3;
const OPEN_ITEMS_SHOWN = 3;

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

/** What has reached others, and what may have. It comes first, so that nobody has it done a second time. */
function reachedOthers({ history, steps }: RunSession): string[] {
  const outward = history.flatMap(({ step, action: tool, args }) => {
    const reaches = classifyAction({ tool, args }) === 'outward' && !observesOnly(tool, args);
    return (reaches && steps[step - 1]) || [];
  });
  const done = listed(outward.filter(({ ok }) => ok).map(({ summary }) => summary));
  const inDoubt = listed(
    outward.filter(({ errorCode }) => errorCode === MAYBE_DONE_CODE).map(({ summary }) => summary),
  );
  return [
    done && `Already done: ${done}.`,
    inDoubt && `This may have gone through, so look before it is done again: ${inDoubt}.`,
  ].filter((line) => line !== '');
}

/** After a failure of the model. */
export function stopped(run: RunSession, text: string, { invitesAdvice = true } = {}): Ending {
  const report = [findings(run), ...todoLines(run), latestNotes('What I found:', run), lastProblem(run)]
    .filter(Boolean)
    .join(' ');
  const invitation = invitesAdvice ? 'Tell me what to try differently and I will pick it up from here.' : '';
  return endedBy(joinNotes([...reachedOthers(run), `${text.trim()} ${report || invitation}`.trim()]));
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
  const report = [stopSummary(text, facts), findings(run), latestNotes('What I wrote down:', run)];
  return endedBy(joinNotes([...reachedOthers(run), report.filter(Boolean).join(' ')]));
}
