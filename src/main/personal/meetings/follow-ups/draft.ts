// What the user may want to send after a meeting: an e-mail to all, a message to each teammate, issues on GitHub.
import { randomUUID } from 'node:crypto';
import { firstName } from '../../../../shared/language/person-name.ts';
import type { Person } from '../../../../shared/meetings/records.ts';
import type { FollowUp, Wrap, WrapTask } from '../../../../shared/meetings/wrap.ts';
import { isConnected } from '../../../abilities/connections/connected-set.ts';
import { isSpeakerLabel } from '../people/relabel.ts';
import { signed } from '../wraps/sender.ts';
import { openTasks } from '../wraps/task-lines.ts';
import { EVERYBODY, UNASSIGNED } from '../wraps/tasks.ts';
import { recipient } from './addresses.ts';
import { type Wording, wordingFor } from './wording.ts';

type Draft = Pick<FollowUp, 'channel' | 'recipients' | 'subject' | 'body'> & { tasks: readonly WrapTask[] };

/** Which kinds to draft. */
export type FollowUpChannels = Record<FollowUp['channel'], boolean>;

export const channelsNow = (): FollowUpChannels => ({
  gmail: true,
  slack: true,
  github: isConnected('github'),
});

function block(heading: string, lines: readonly string[]): string[] {
  return lines.length > 0 ? [heading, ...lines.map((line) => `- ${line}`), ''] : [];
}

const titlesOf = (tasks: readonly WrapTask[]) => tasks.map(({ title }) => title);

function summaryLines(
  wrap: Wrap,
  { decided, tasks, open, comma, sender, ownerOf, deadline }: Wording,
): string[] {
  const line = (task: WrapTask) =>
    [`${task.title} (${task.mine ? sender : ownerOf(task)})`, deadline(task)].filter(Boolean).join(comma);
  return [
    ...block(
      decided,
      (wrap.decisions ?? []).map(({ text }) => text),
    ),
    ...block(tasks, openTasks(wrap).map(line)),
    ...block(
      open,
      (wrap.openQuestions ?? []).map(({ text }) => text),
    ),
  ];
}

function mailDraft(wrap: Wrap, people: readonly Person[]): Draft[] {
  const others = wrap.participants.filter(({ source }) => source !== 'mic');
  const { title, recap, decisions = [], openQuestions = [] } = wrap;
  const texts = [...decisions, ...openQuestions].map(({ text }) => text);
  const wording = wordingFor([...texts, ...titlesOf(openTasks(wrap))], wrap);
  const lines = summaryLines(wrap, wording);
  if (others.length === 0 || lines.length === 0) return [];
  const { greetAll, mailOrigin, mailSubject, date } = wording;
  const opening = [greetAll, '', mailOrigin(title, date), ''];
  return [
    {
      channel: 'gmail',
      recipients: others.map((person) => recipient(person, 'gmail', people)),
      subject: recap?.subject.trim() || mailSubject(title),
      body: recap?.body.trim() || signed([...opening, ...lines].join('\n'), wrap),
      tasks: openTasks(wrap),
    },
  ];
}

type Doer = Pick<WrapTask, 'ownerPersonId' | 'ownerName'>;

/** Whom a message tells of a task: its owner, if they have a name, and of what everybody has to do each of the others. */
function toldOf(task: WrapTask, { participants }: Wrap): Doer[] {
  if (task.ownerName === EVERYBODY)
    return participants
      .filter(({ source }) => source !== 'mic')
      .map(({ personId, name }) => ({ ownerPersonId: personId, ownerName: name }));
  const isNobody = !task.ownerName || task.ownerName === UNASSIGNED || isSpeakerLabel(task.ownerName);
  return task.mine || isNobody ? [] : [task];
}

function slackDrafts(wrap: Wrap, people: readonly Person[]): Draft[] {
  const told = openTasks(wrap).flatMap((task) => toldOf(task, wrap).map((doer) => ({ task, doer })));
  const byDoer = Map.groupBy(
    told,
    ({ doer: { ownerPersonId, ownerName } }) => ownerPersonId ?? ownerName.toLowerCase(),
  );
  return [...byDoer.values()].flatMap((theirs) => {
    const [first] = theirs;
    if (!first) return [];
    const { ownerName, ownerPersonId } = first.doer;
    const tasks = theirs.map(({ task }) => task);
    const { ownTasksSubject, ownTasks, date, deadline } = wordingFor(titlesOf(tasks), wrap);
    const lines = tasks.map((task) => {
      const when = deadline(task);
      return `• ${task.title}${when && ` (${when})`}`;
    });
    return {
      channel: 'slack' as const,
      recipients: [recipient({ name: ownerName, personId: ownerPersonId }, 'slack', people)],
      subject: ownTasksSubject(wrap.title),
      body: [ownTasks(firstName(ownerName), wrap.title, date), ...lines].join('\n'),
      tasks,
    };
  });
}

/** Whoever reads the repository reads these, so they hold nothing of what was said. */
function githubDrafts(wrap: Wrap): Draft[] {
  return openTasks(wrap)
    .filter(({ isSoftware }) => isSoftware)
    .map((task) => {
      const { issueOrigin, owner, ownerOf, date, deadline } = wordingFor([task.title], wrap);
      const who = [owner(ownerOf(task)), deadline(task)].filter(Boolean).join(' — ');
      return {
        channel: 'github',
        recipients: [{ name: task.ownerName, personId: task.ownerPersonId, address: null }],
        subject: task.title,
        body: [issueOrigin(wrap.title, date), '', who].join('\n'),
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

/** Once somebody has another name. What the user has sent or dismissed stays as it is, and is not drafted again. */
export function draftAnew(wrap: Wrap, people: readonly Person[], channels: FollowUpChannels): FollowUp[] {
  const settled = (wrap.followUps ?? []).filter(({ status }) => status !== 'draft');
  const isSettled = ({ channel, taskIds }: FollowUp) =>
    settled.some(
      (each) =>
        each.channel === channel && (channel === 'gmail' || each.taskIds.some((id) => taskIds.includes(id))),
    );
  return [...settled, ...draftFollowUps(wrap, people, channels).filter((draft) => !isSettled(draft))];
}
