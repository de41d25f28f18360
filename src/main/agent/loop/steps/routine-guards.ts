// Two reasons to refuse a step: a calendar event in place of a routine, and a send to someone whom the routine
// was not saved with.
import { asString, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { wholeWords } from '../../../../shared/text/phrases.ts';
import { classifyAction } from '../../safety/action-class.ts';
import { isApprovedRecipient, recipientsOf } from '../../safety/recipients.ts';
import { shownOnCard } from '../grants.ts';
import { allowance } from '../session.ts';
import type { StepGuard } from '../slots.ts';

const OPENS_ADDRESS = ['url.open', 'tabs.open', 'page.navigate'];
const EVENT_EDITOR = /\bgoogle\.com\/calendar\/.*(?:eventedit|render\?action=TEMPLATE)/i;
const CALENDAR_WORDS = [
  wholeWords('calendar|event|meeting|appointment|invite|invitation|call with|block out|block off|reminder'),
  /كالندر|التقويم|تقويم|اجتماع|موعد|ميعاد|ايفنت|إيفنت/,
];

/** Null when the step may go ahead. */
function calendarWithoutAsking(tool: string, args: UnknownRecord, asked: string): string | null {
  const makesEvent =
    tool === 'calendar.create' || (OPENS_ADDRESS.includes(tool) && EVENT_EDITOR.test(asString(args.url)));
  if (!makesEvent || CALENDAR_WORDS.some((words) => words.test(asked))) return null;
  return "FAILED [NOT_A_CALENDAR_TASK]: the person did not ask for a calendar event. Nothing was created. A job to do later is saved with task.schedule (once, daily, weekly) — Dorvane runs it at that time and it shows on the Scheduled and Jobs pages. A calendar event runs nothing. If it is an appointment of the person's own, call this once more.";
}

/** Null when the step may go ahead. */
function outsideSendsTo(
  sendsTo: readonly string[] | undefined,
  tool: string,
  args: UnknownRecord,
): string | null {
  if (!sendsTo?.length || classifyAction({ tool, args }) !== 'outward') return null;
  const strangers = recipientsOf({ tool, args }).filter((name) => !isApprovedRecipient(name, sendsTo));
  if (strangers.length === 0) return null;
  const who = strangers.length === 1 ? 'that recipient was' : 'those recipients were';
  return `FAILED [NOT_APPROVED_RECIPIENT]: nothing was sent — this routine may only send to ${sendsTo.join(', ')}, and "${tool}" would send to ${strangers.join(', ')} — ${who} not named when you saved it. Send only to the recipients this task was saved with; put anything else in the answer for the person to decide.`;
}

/** Once: "put the dentist in at 3" asks for an event too, and the model can tell. So can whoever said yes to it on a card. */
export const calendarGuard: StepGuard = (run, call) => {
  const text = shownOnCard(run, call) ? null : calendarWithoutAsking(call.tool, call.args, run.asked);
  if (!text || !allowance(run, 'an event in place of a task')) return null;
  return {
    code: 'NOT_A_CALENDAR_TASK',
    text,
    error: 'Not a calendar event; not run.',
  };
};

export const recipientsGuard: StepGuard = ({ task }, { tool, args }) => {
  const text = outsideSendsTo(task.sendsTo, tool, args);
  if (!text) return null;
  return {
    code: 'NOT_APPROVED_RECIPIENT',
    text,
    error: 'Recipient not approved; not sent.',
  };
};
