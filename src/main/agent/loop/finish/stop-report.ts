// The closing words of a run that did not finish: what it has to show, and where it was left.
import type { RunStep } from '../../../../shared/agent/run.ts';
import { joined, said, type Said } from '../../../../shared/language/said.ts';
import { classifyAction } from '../../safety/action-class.ts';
import { MAYBE_DONE_CODE } from '../../tools/failure.ts';
import { listed, stopSummary } from '../../reasoning/limits/stop-summary.ts';
import { CANCELLED, endedBy, type Ending } from '../flow.ts';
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

function findings(run: RunSession): Said | undefined {
  const found = researchLink.current?.foundSoFar(run);
  return found ? joined([said('Here is what I found before that:'), found], '\n') : undefined;
}

function latestNotes(lead: Said, { notes }: RunSession): Said | undefined {
  return notes.length > 0 ? joined([lead, ...notes.slice(-NOTES_SHOWN)]) : undefined;
}

function todoLines(run: RunSession): (Said | undefined)[] {
  const done = doneTodo(run);
  const open = openTodo(run);
  if (done.length === 0) return [];
  const items = open.slice(0, OPEN_ITEMS_SHOWN).join(', ');
  const left =
    open.length > OPEN_ITEMS_SHOWN
      ? said('Still to do: {items}, and more.', { items })
      : said('Still to do: {items}.', { items });
  return [said('I did get: {items}.', { items: done.join(', ') }), items ? left : undefined];
}

/** What has reached others, and what may have. It comes first, so that nobody has it done a second time. */
function reachedOthers({ history, steps }: RunSession): (Said | undefined)[] {
  const outward = history.flatMap(({ step, action: tool, args }) => {
    const reaches = classifyAction({ tool, args }) === 'outward' && !observesOnly(tool, args);
    return (reaches && steps[step - 1]) || [];
  });
  const called = ({ summary, words }: RunStep) => words ?? summary;
  const done = listed(outward.filter(({ ok }) => ok).map(called));
  const inDoubt = listed(outward.filter(({ errorCode }) => errorCode === MAYBE_DONE_CODE).map(called));
  return [
    done && said('Already done: {steps}.', { steps: done }),
    inDoubt &&
      said('This may have gone through, so look before it is done again: {steps}.', { steps: inDoubt }),
  ];
}

/** After the person's Stop, which may have come when something was on its way already. */
export function cancelled(run: RunSession): Ending {
  return endedBy(joined([CANCELLED.closing, ...reachedOthers(run)], '\n\n'));
}

/** After a failure of the model. */
export function stopped(run: RunSession, why: Said, { invitesAdvice = true } = {}): Ending {
  const report = [
    findings(run),
    ...todoLines(run),
    latestNotes(said('What I found:'), run),
    lastProblem(run),
  ].filter((part) => part !== undefined);
  if (report.length === 0 && invitesAdvice)
    report.push(said('Tell me what to try differently and I will pick it up from here.'));
  return endedBy(joined([...reachedOthers(run), joined([why, ...report])], '\n\n'));
}

/** At a limit that allows no more. */
export function hardStop(run: RunSession, why: Said): Ending {
  run.progress.hitLimit = true;
  const facts = {
    todo: run.todo,
    steps: run.steps,
    proved: provedConditions(run),
    unproved: unprovedConditions(run),
  };
  const report = [stopSummary(why, facts), findings(run), latestNotes(said('What I wrote down:'), run)];
  return endedBy(joined([...reachedOthers(run), joined(report)], '\n\n'));
}
