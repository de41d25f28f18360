// What the user may want to send after a meeting: an e-mail to all, a message to each teammate, issues on GitHub.
import { randomUUID } from 'node:crypto';
import type { Person } from '../../../../shared/meetings/records.ts';
import type { FollowUp, FollowUpRecipient, Wrap, WrapTask } from '../../../../shared/meetings/wrap.ts';
import { anyOf, WORD_END, WORD_START } from '../../../../shared/text/word-sets.ts';
import { meetingDate } from '../wraps/meeting-date.ts';
import { deadline, openTasks } from '../wraps/task-lines.ts';
import { UNASSIGNED } from '../wraps/tasks.ts';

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

/** "Omar", and "Dr. Sara" with her title. */
const FIRST_NAME = /^(?:(?:dr|mr|mrs|ms|prof|eng)\.?\s+)?[^\s,]+/i;
const firstName = (name: string) => FIRST_NAME.exec(name.trim())?.[0] ?? '';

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
  const tasks = openTasks(wrap).map(
    (task) => `${task.title}${task.mine ? '' : ` (${task.ownerName})`}${deadline(task, 'by')}`,
  );
  return [
    ...block(
      'What we decided:',
      (wrap.decisions ?? []).map(({ text }) => text),
    ),
    ...block("Who's doing what:", tasks),
    ...block(
      'Still open:',
      (wrap.openQuestions ?? []).map(({ text }) => text),
    ),
  ];
}

function signature({ participants }: Wrap): string {
  const name = participants.find(({ source }) => source === 'mic')?.name ?? 'You';
  return name === 'You' ? '' : firstName(name);
}

function mailDraft(wrap: Wrap, people: readonly Person[]): Draft[] {
  const others = wrap.participants.filter(({ source }) => source !== 'mic');
  const lines = summaryLines(wrap);
  if (others.length === 0 || lines.length === 0) return [];
  const { title, recap } = wrap;
  const opening = ['Hi all,', '', `Notes from "${title}" (${meetingDate(wrap)}).`, ''];
  return [
    {
      channel: 'gmail',
      recipients: others.map(({ name, personId }) => recipient(name, personId, people, 'email')),
      subject: recap?.subject.trim() || `Follow-up: ${title}`,
      body: recap?.body.trim() || [...opening, ...lines, signature(wrap)].join('\n').trim(),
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
  return [...byOwner.values()].flatMap((tasks) => {
    const [first] = tasks;
    if (!first) return [];
    const { ownerName, ownerPersonId } = first;
    const lines = tasks.map((task) => {
      const when = deadline(task, 'by', '');
      return `• ${task.title}${when && ` (${when})`}`;
    });
    return {
      channel: 'slack' as const,
      recipients: [recipient(ownerName, ownerPersonId, people, 'slack')],
      subject: `Your actions from ${wrap.title}`,
      body: [
        `Hi ${firstName(ownerName)} — from "${wrap.title}" (${meetingDate(wrap)}), you're on:`,
        ...lines,
      ].join('\n'),
      tasks,
    };
  });
}

function githubDrafts(wrap: Wrap): Draft[] {
  return openTasks(wrap)
    .filter(({ title }) => ENGINEERING.test(title))
    .map((task) => {
      const source = wrap.segments.find(({ id }) => id === task.sourceSegmentId);
      return {
        channel: 'github',
        recipients: [{ name: task.ownerName, personId: task.ownerPersonId, address: null }],
        subject: task.title,
        body: [
          `From "${wrap.title}" on ${meetingDate(wrap)}.`,
          '',
          `Owner: ${task.ownerName}${deadline(task, 'by', ' — ')}`,
          ...(source ? ['', `> ${source.speaker}: ${source.text.trim()}`] : []),
        ].join('\n'),
        tasks: [task],
      };
    });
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
