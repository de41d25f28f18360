// What the user may want to send after a meeting: an e-mail to all, a message to each teammate, issues on GitHub.
import { randomUUID } from 'node:crypto';
import type { Person } from '../../../../shared/meetings/records.ts';
import type { FollowUp, FollowUpRecipient, Wrap, WrapTask } from '../../../../shared/meetings/wrap.ts';
import { anyOf, WORD_END, WORD_START } from '../../../../shared/text/word-sets.ts';
import { firstName, signed } from '../wraps/sender.ts';
import { deadline, openTasks } from '../wraps/task-lines.ts';
import { UNASSIGNED } from '../wraps/tasks.ts';
import { wordingOf } from './wording.ts';

const ENGINEERING = new RegExp(
  WORD_START +
    anyOf(`bug, fix, test, tests, deploy, release, merge, pull request, PR, refactor, API, endpoint, migration, schema,
      build, CI, crash, error, regression, staging, analytics event, analytics events, code, repo, branch`) +
    WORD_END,
  'iu',
);

type Draft = Pick<FollowUp, 'channel' | 'recipients' | 'subject' | 'body'> & { tasks: readonly WrapTask[] };

/** Which kinds to draft. */
export type FollowUpChannels = Record<FollowUp['channel'], boolean>;

function recipient(
  name: string,
  personId: string | null,
  people: readonly Person[],
  handle: 'email' | 'slack',
): FollowUpRecipient {
  const person = people.find(({ id }) => id === personId);
  return { name, personId, address: person?.handles[handle]?.trim() || null };
}

function block(heading: string, lines: readonly string[]): string[] {
  return lines.length > 0 ? [heading, ...lines.map((line) => `- ${line}`), ''] : [];
}

function summaryLines(wrap: Wrap): string[] {
  const { decided, tasks, open, by, comma, unassigned } = wordingOf(wrap);
  const who = ({ mine, ownerName }: WrapTask) =>
    mine ? '' : ` (${ownerName === UNASSIGNED ? unassigned : ownerName})`;
  return [
    ...block(
      decided,
      (wrap.decisions ?? []).map(({ text }) => text),
    ),
    ...block(
      tasks,
      openTasks(wrap).map((task) => `${task.title}${who(task)}${deadline(task, by, comma)}`),
    ),
    ...block(
      open,
      (wrap.openQuestions ?? []).map(({ text }) => text),
    ),
  ];
}

function mailDraft(wrap: Wrap, people: readonly Person[]): Draft[] {
  const others = wrap.participants.filter(({ source }) => source !== 'mic');
  const lines = summaryLines(wrap);
  if (others.length === 0 || lines.length === 0) return [];
  const { title, recap } = wrap;
  const { greetAll, mailOrigin, mailSubject, date } = wordingOf(wrap);
  const opening = [greetAll, '', mailOrigin(title, date), ''];
  return [
    {
      channel: 'gmail',
      recipients: others.map(({ name, personId }) => recipient(name, personId, people, 'email')),
      subject: recap?.subject.trim() || mailSubject(title),
      body: recap?.body.trim() || signed([...opening, ...lines].join('\n'), wrap),
      tasks: openTasks(wrap),
    },
  ];
}

function slackDrafts(wrap: Wrap, people: readonly Person[]): Draft[] {
  const theirs = openTasks(wrap).filter(
    ({ mine, ownerName }) => !mine && ownerName && ownerName !== UNASSIGNED,
  );
  const byOwner = Map.groupBy(
    theirs,
    ({ ownerPersonId, ownerName }) => ownerPersonId ?? ownerName.toLowerCase(),
  );
  const { ownTasksSubject, ownTasks, by, date } = wordingOf(wrap);
  return [...byOwner.values()].flatMap((tasks) => {
    const [first] = tasks;
    if (!first) return [];
    const { ownerName, ownerPersonId } = first;
    const lines = tasks.map((task) => {
      const when = deadline(task, by, '');
      return `• ${task.title}${when && ` (${when})`}`;
    });
    return {
      channel: 'slack' as const,
      recipients: [recipient(ownerName, ownerPersonId, people, 'slack')],
      subject: ownTasksSubject(wrap.title),
      body: [ownTasks(firstName(ownerName), wrap.title, date), ...lines].join('\n'),
      tasks,
    };
  });
}

/** Whoever reads the repository reads these, so they hold nothing of what was said. */
function githubDrafts(wrap: Wrap): Draft[] {
  const { issueOrigin, owner, by, date } = wordingOf(wrap);
  return openTasks(wrap)
    .filter(({ title }) => ENGINEERING.test(title))
    .map((task) => ({
      channel: 'github',
      recipients: [{ name: task.ownerName, personId: task.ownerPersonId, address: null }],
      subject: task.title,
      body: [issueOrigin(wrap.title, date), '', `${owner(task.ownerName)}${deadline(task, by, ' — ')}`].join(
        '\n',
      ),
      tasks: [task],
    }));
}

export function draftFollowUps(
  wrap: Wrap,
  people: readonly Person[],
  { gmail, slack, github }: FollowUpChannels,
): FollowUp[] {
  const drafts = [
    ...(gmail ? mailDraft(wrap, people) : []),
    ...(slack ? slackDrafts(wrap, people) : []),
    ...(github ? githubDrafts(wrap) : []),
  ];
  return drafts.map(({ tasks, ...draft }) => ({
    id: randomUUID(),
    ...draft,
    risk: 'external',
    status: 'draft',
    taskIds: tasks.map(({ id }) => id),
    ...(draft.channel === 'github' && { repo: null }),
  }));
}
