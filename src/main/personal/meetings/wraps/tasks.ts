// The tasks of a Wrap, made of what the model read out of the transcript.
import { randomUUID } from 'node:crypto';
import type { TaskDestination } from '../../../../shared/meetings/records.ts';
import type { RosterPerson } from '../../../../shared/meetings/view.ts';
import type { WrapTask } from '../../../../shared/meetings/wrap.ts';
import { applyRules } from '../rules/apply-rules.ts';
import { matchRoster } from '../speakers/match-roster.ts';
import type { SpeakerTurn } from '../speakers/turns.ts';
import { saysTheSame } from '../texts/compare.ts';
import { findSpan } from '../texts/find-span.ts';
import { resolveDate } from '../texts/resolve-date.ts';
import type { ExtractedTask } from './extract.ts';

const MIN_TITLE_CHARS = 3;
export const UNASSIGNED = 'Unassigned';
/** Each of them has to do it. */
export const EVERYBODY = 'Everybody';

type Owner = Pick<WrapTask, 'ownerPersonId' | 'ownerName' | 'mine'>;

function resolveOwner(said: string, roster: readonly RosterPerson[], me: RosterPerson | undefined): Owner {
  const name = said.trim();
  if (!name) return { ownerPersonId: null, ownerName: UNASSIGNED, mine: false };
  if (/^(?:everybody|everyone|الجميع|الكل)$/i.test(name))
    return { ownerPersonId: null, ownerName: EVERYBODY, mine: false };
  const person = /^(?:me|i|myself|us|we)$/i.test(name) ? me : matchRoster(name, roster);
  if (!person) return { ownerPersonId: null, ownerName: name, mine: false };
  return {
    ownerPersonId: person.personId,
    ownerName: person.name,
    mine: person === me || person.source === 'mic',
  };
}

export interface TaskContext {
  turns: readonly SpeakerTurn[];
  roster: readonly RosterPerson[];
  me: RosterPerson | undefined;
  startedAt: Date;
  /** For tasks that are not the user's own. */
  defaultDestination: TaskDestination;
}

function makeTask(extracted: ExtractedTask, context: TaskContext): WrapTask {
  const { turns, roster, me, startedAt, defaultDestination } = context;
  const { title, owner: named, due, when, quote, confidence, rules, isSoftware } = extracted;
  const turn = turns[extracted.turn];
  const owner = resolveOwner(named || (turn?.speaker ?? ''), roster, me);
  const task: WrapTask = {
    id: randomUUID(),
    title,
    ...owner,
    due: resolveDate(due, startedAt) ?? resolveDate(when, startedAt),
    duePhrase: when || null,
    destination: owner.mine ? 'calendar' : defaultDestination,
    sourceSegmentId: findSpan(turn?.segments ?? [], quote)?.segmentId ?? null,
    confidence,
    status: 'proposed',
    risk: owner.mine ? 'private' : 'team',
    blocked: null,
    rulesApplied: [],
    externalRef: null,
    ...(isSoftware && { isSoftware }),
  };
  return applyRules(task, rules);
}

/** They have the same owner, and neither says anything that the other does not, save for a deadline. */
function isSameTask(one: WrapTask, other: WrapTask): boolean {
  const isOneDay = !one.due || !other.due || one.due === other.due;
  return one.ownerName === other.ownerName && saysTheSame(one.title, other.title) && isOneDay;
}

function mergeTasks(tasks: readonly WrapTask[]): WrapTask[] {
  const merged: WrapTask[] = [];
  for (const task of tasks) {
    const at = merged.findIndex((known) => isSameTask(known, task));
    const known = merged[at];
    if (known)
      merged[at] = { ...known, due: known.due ?? task.due, duePhrase: known.duePhrase ?? task.duePhrase };
    else merged.push(task);
  }
  return merged;
}

export function makeTasks(extracted: readonly ExtractedTask[], context: TaskContext): WrapTask[] {
  const named = extracted.filter(({ title }) => title.length >= MIN_TITLE_CHARS);
  return mergeTasks(named.map((task) => makeTask(task, context)));
}
