// A routine made from a model's arguments.
import { randomUUID } from 'node:crypto';
import type { Routine } from '../../../shared/agent/routines/routine.ts';
import { boundsForWritten, type RunBounds } from '../../../shared/agent/safety/run-bounds.ts';
import { asStrings, asTrimmed, toText, type UnknownRecord } from '../../../shared/basics/records.ts';
import { cutText } from '../../../shared/text/cut.ts';
import { collapseSpaces } from '../../../shared/text/strings.ts';
import { isApprovedRecipient } from '../../agent/safety/recipients.ts';
import { nextRun } from './schedule/next-run.ts';
import { followUpSchedule, nowLine, readSchedule } from './schedule/read-schedule.ts';

const INSTRUCTION_CHARS = 6000;
const NAME_CHARS = 60;
const SAID_CHARS = 2000;
const MAX_RECIPIENTS = 20;

const ADDRESS_OR_DOMAIN = /^(?:[\w.+-]*@)?[\w-]+(?:\.[\w-]+)+$/;

/** `why` is addressed to the model. */
type Made = { ok: true; task: Routine } | { ok: false; why: string };

export function readSendsTo(value: unknown): string[] {
  const items = typeof value === 'string' ? value.split(/[,;\s]+/) : asStrings(value);
  const recipients = items
    .map((item) => item.trim().toLowerCase())
    .filter((item) => ADDRESS_OR_DOMAIN.test(item));
  return [...new Set(recipients)].slice(0, MAX_RECIPIENTS);
}

/** `userWords` are set where the person gave the task themselves. */
interface SavingRun {
  runId?: string;
  task?: string;
  userWords?: string;
  bounds?: RunBounds;
}

export function taskFromArgs(
  args: UnknownRecord,
  { runId, task = '', userWords, bounds = {} }: SavingRun = {},
  now = Date.now(),
): Made {
  const instruction = cutText(asTrimmed(args.instruction), INSTRUCTION_CHARS);
  if (!instruction)
    return { ok: false, why: 'say the whole job in "instruction", with every detail the person gave' };
  const schedule = followUpSchedule(args.after, now) ?? readSchedule(args.schedule);
  if (schedule.kind === 'manual')
    return { ok: false, why: 'say when in "schedule": once (date and time), daily, weekly or interval' };
  const nextRunAt = nextRun(schedule, now);
  if (nextRunAt === null) {
    const why = `that time is not in the future or is not a real date — dates are "YYYY-MM-DD", times "HH:MM" (24-hour, local). ${nowLine(new Date(now))}`;
    return { ok: false, why };
  }

  const name = collapseSpaces(toText(args.name)) || instruction.split(/[.!?\r\n]/, 1)[0] || instruction;
  const { sendsTo: mayReach, ...held } = boundsForWritten(bounds);
  const byPerson = userWords !== undefined && !bounds.wordsGrantNothing;
  const asked = readSendsTo(args.sendsTo);
  const strangers = mayReach ? asked.filter((recipient) => !isApprovedRecipient(recipient, mayReach)) : [];
  if (strangers.length > 0)
    return {
      ok: false,
      why: `this run may send only to ${mayReach?.join(', ')}, and so may what it schedules`,
    };
  const sendsTo = asked.length > 0 ? asked : [...(mayReach ?? [])];
  return {
    ok: true,
    task: {
      id: randomUUID(),
      name: cutText(name, NAME_CHARS),
      instruction,
      schedule,
      unattended: true,
      enabled: true,
      createdAt: new Date(now).toISOString(),
      nextRunAt,
      ...(sendsTo.length > 0 && { sendsTo }),
      bounds: held,
      ...(runId && {
        origin: { runId, said: cutText(task, SAID_CHARS), answer: '', ...(byPerson && { byPerson }) },
      }),
    },
  };
}
