// The tool with which a run saves work for later.
import { saidSchedule } from '../../../shared/agent/routines/schedule.ts';
import { serverPrompt } from '../../core/routes/server-prompts.ts';
import { unverified } from '../../agent/reasoning/goal/coverage.ts';
import { scheduledLine } from '../../agent/runs/routing/spoken-task.ts';
import { deleteTask, saveTask } from '../../agent/store/routines.ts';
import { str } from '../../agent/tools/arguments.ts';
import { failed } from '../../agent/tools/failure.ts';
import type { Tool } from '../../agent/tools/tool.ts';
import { taskFromArgs } from './from-args.ts';
import { findTask } from './routine-list.ts';
import { followUpSchedule, readSchedule } from './schedule/read-schedule.ts';
import { dropReworded } from './spoken/save-question.ts';

const schedule: Tool = {
  name: 'task.schedule',
  summary: serverPrompt('tool.task.schedule', 1),
  args: [
    '{ "name": "Check the delivery", "instruction": "…the whole job as an instruction, with every URL, rule and detail kept…", "schedule": { "kind": "once", "date": "2027-03-14", "time": "15:00" } }',
    'For a follow-up of your own, give "after": { "days": 3 } (or "hours", "minutes") in place of "schedule".',
    'Give "instead_of": "<id>" to change one that is saved: this one then takes its place.',
    'Optional "sendsTo": ["sam@example.com", "example.org"]: the only addresses or domains its runs may send to; anything else is refused.',
  ].join(' '),
  step: ({ after, schedule: given }) => {
    const planned = followUpSchedule(after, Date.now()) ?? readSchedule(given);
    if (planned.kind === 'manual') return { text: 'go on with this later' };
    return { text: 'do this later: {when}', values: { when: saidSchedule(planned) } };
  },
  actionClass: 'write',
  verifier: unverified('it saves work for later, and only that later run shows whether the work gets done'),
  lane: 'no-screen-in-background',
  paths: 'none',
  lock: 'none',
  app: 'none',
  sends: 'none',
  inPlainWords: () => ({ name: null, schedule: null, instead_of: null }),
  keeps: ({ instruction, schedule: given, instead_of }) => [
    {
      before: findTask(str(instead_of).trim())?.instruction,
      after: str(instruction),
      byItself: true,
      ...(given !== undefined && {
        when: { text: '{when}', values: { when: saidSchedule(readSchedule(given)) } },
      }),
    },
  ],
  changesOwn: ({ instead_of }) => str(instead_of).trim() !== '',
  async run(args, context) {
    const earlier = str(args.instead_of).trim();
    const replaced = findTask(earlier);
    if (earlier && !replaced) return failed(`not scheduled — nothing is saved under "${earlier}"`);
    const made = taskFromArgs(args, context);
    if (!made.ok) return failed(`not scheduled — ${made.why}`);
    // Another time is no leave to send to others.
    saveTask({ ...(replaced?.sendsTo && { sendsTo: replaced.sendsTo }), ...made.task });
    const saved = findTask(made.task.id);
    if (!saved?.enabled || !saved.nextRunAt)
      return failed(
        "the task could not be saved in Dorvane's schedule. Tell the person it was not scheduled.",
      );
    dropReworded(context.runId);
    if (earlier) deleteTask(earlier);

    const sentences = [
      scheduledLine(saved),
      ...(replaced ? [`It takes the place of "${replaced.name}", which is no longer scheduled.`] : []),
      ...(saved.sendsTo
        ? [`Its runs may send only to ${saved.sendsTo.join(', ')}; tell the person that.`]
        : []),
      'It is on the Scheduled and Jobs pages and runs by itself then, continuing this conversation. Do not also add a calendar event or do the job now. Finish with "done": say what will run and when.',
    ];
    return { ok: true, text: sentences.join(' ') };
  },
};

export const scheduleToolSpecs: readonly Tool[] = [schedule];
