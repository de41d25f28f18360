// Sends through the services that the user connected: mail, direct messages, issues and calendar entries, each as them.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { asList, asRecord, asString } from '../../../../shared/basics/records.ts';
import { DAY_SHAPE } from '../../../../shared/basics/time.ts';
import { isSameName } from '../../../../shared/language/names.ts';
import { said, type Sayable } from '../../../../shared/language/said.ts';
import type { Person } from '../../../../shared/meetings/records.ts';
import type { Wrap, WrapTask } from '../../../../shared/meetings/wrap.ts';
import { calendarCall } from '../../../abilities/connections/calls/calendar-call.ts';
import { serviceCall, type ServiceCallResult } from '../../../abilities/connections/calls/service-call.ts';
import { buildMime } from '../../../abilities/services/formats/mail.ts';
import { outsideAddress } from '../../../core/net/addresses.ts';
import { type ActionResult, done, refused } from './result.ts';
import { issueDescription } from './task-text.ts';

const ADDRESS = /^[^\s@<>,]+@[^\s@<>,]+\.[^\s@<>,]+$/;
const SLACK_ID = /^[UW][A-Z0-9]{6,}$/;
const UUID = /^[0-9a-f-]{36}$/i;
const SLACK_USERS = 500;

export const CALENDAR_MISSING = said(
  'Google Calendar is not connected here. Ask the agent to put it on your calendar — it uses Google Calendar in your own browser.',
);
export const BLOCK_NOTE = 'Blocked out by Dorvane from a meeting.';

function failure(
  service: string,
  { notConnected, status, message, said: reason }: ServiceCallResult,
): ActionResult {
  if (notConnected)
    return refused(
      said(
        '{service} is not connected any more. Ask the agent to do it — it uses {service} in your own browser.',
        { service },
      ),
    );
  if (status === 429)
    return refused(said('{service} is busy right now. Try again in a minute.', { service }));
  return notTaken(service, reason ?? message);
}

export function notTaken(service: string, reason: Sayable | undefined): ActionResult {
  return refused(
    reason
      ? said('{service} said: {reason}', { service, reason })
      : said('{service} did not take it.', { service }),
  );
}

export async function sendGmail(
  recipients: readonly string[],
  subject: string,
  body: string,
): Promise<ActionResult> {
  const to = recipients.map((address) => address.trim()).filter(Boolean);
  if (to.length === 0) return refused(said('Nobody to send it to yet.'));
  const wrong = to.find((address) => !ADDRESS.test(address));
  if (wrong) return refused(said('"{address}" is not an email address.', { address: wrong }));
  let raw: string;
  try {
    raw = buildMime({ to, subject: subject.replace(/[\r\n]+/g, ' '), body });
  } catch (error) {
    return refused(errorMessage(error));
  }
  const request = { api: 'gmailSend', method: 'POST', path: '/users/me/messages/send' } as const;
  const sent = await serviceCall('google', { ...request, body: { raw } });
  if (!sent.ok) return failure('Gmail', sent);
  const id = asString(asRecord(sent.body).id);
  return done(
    to.length === 1
      ? said('Sent from your Gmail to 1 person')
      : said('Sent from your Gmail to {count} people', { count: to.length }),
    id ? `${outsideAddress('gmailSite')}/mail/u/0/#sent/${id}` : null,
  );
}

/** Slack says with `ok` in its answer whether it did something. */
function slackRefusal(answer: ServiceCallResult): ActionResult | null {
  return answer.ok && asRecord(answer.body).ok !== false ? null : failure('Slack', answer);
}

function isCalled(member: unknown, name: string): boolean {
  const { name: handle, real_name: realName, profile } = asRecord(member);
  const { real_name: fullName, display_name: shownName } = asRecord(profile);
  return [handle, realName, fullName, shownName].some((each) => isSameName(asString(each), name));
}

async function slackUserId(handle: string): Promise<{ id: string } | ActionResult> {
  const name = handle.trim().replace(/^@/, '');
  if (SLACK_ID.test(name)) return { id: name };
  if (!name) return refused(said('No Slack name saved for them.'));
  const answer = await serviceCall('slack', { path: '/users.list', query: { limit: SLACK_USERS } });
  const refusal = slackRefusal(answer);
  if (refusal) return refusal;
  const called = asList(asRecord(answer.body).members).filter((member) => isCalled(member, name));
  if (called.length > 1)
    return refused(said('"{name}" matches {count} people in Slack.', { name, count: called.length }));
  const id = asString(asRecord(called[0]).id);
  return id ? { id } : refused(said('Nobody called "{name}" in your Slack.', { name }));
}

export async function sendSlackDm(handle: string, text: string): Promise<ActionResult> {
  const user = await slackUserId(handle);
  if (!('id' in user)) return user;
  const opened = await serviceCall('slack', {
    method: 'POST',
    path: '/conversations.open',
    body: { users: user.id },
  });
  const channel = asString(asRecord(asRecord(opened.body).channel).id);
  if (slackRefusal(opened) ?? !channel) return failure('Slack', opened);
  const posted = await serviceCall('slack', {
    method: 'POST',
    path: '/chat.postMessage',
    body: { channel, text },
  });
  const { error, ts } = asRecord(posted.body);
  const refusal = slackRefusal(posted);
  if (refusal)
    return asString(error) ? refused(said('Slack said {reason}.', { reason: asString(error) })) : refusal;
  return done(said('Sent in Slack, as you.'), asString(ts) || null);
}

/** The only team of the user's workspace. */
async function linearTeam(): Promise<{ id: string } | ActionResult> {
  const answer = await serviceCall('linear', { operation: 'teams', variables: {} });
  if (!answer.ok) return failure('Linear', answer);
  const teams = asList(asRecord(asRecord(asRecord(answer.body).data).teams).nodes);
  if (teams.length > 1)
    return refused(
      said(
        'Your Linear has {count} teams, and Dorvane only files into a workspace with one. Assign this one in Linear.',
        { count: teams.length },
      ),
    );
  const id = asString(asRecord(teams[0]).id);
  return id ? { id } : refused(said('Linear has no team to file this in.'));
}

export async function linearIssue(
  task: WrapTask,
  wrap: Wrap,
  person: Person | undefined,
): Promise<ActionResult> {
  const team = await linearTeam();
  if (!('id' in team)) return team;
  const { title, due: dueDate, ownerName } = task;
  const assigneeId = person?.handles.linear?.trim() ?? '';
  const isKnown = UUID.test(assigneeId);
  const answer = await serviceCall('linear', {
    operation: 'createIssue',
    variables: {
      input: {
        teamId: team.id,
        title,
        description: issueDescription(task, wrap),
        ...(dueDate && { dueDate }),
        ...(isKnown && { assigneeId }),
      },
    },
  });
  const { data, errors } = asRecord(answer.body);
  const issue = asRecord(asRecord(asRecord(data).issueCreate).issue);
  const problem = asString(asRecord(asList(errors)[0]).message);
  if (problem) return notTaken('Linear', problem);
  if (!answer.ok || !asString(issue.id)) return failure('Linear', answer);
  const key = asString(issue.identifier);
  const values = { key: key || said('an issue'), name: ownerName };
  const filed = isKnown
    ? said('Filed as {key} in Linear for {name}', values)
    : said('Filed as {key} in Linear — assign it to {name} there', values);
  return done(filed, asString(issue.url) || key || null);
}

/** An hour in the morning of that day. */
export async function calendarBlock({ title: summary }: WrapTask, date: string): Promise<ActionResult> {
  if (!DAY_SHAPE.test(date)) return refused(said('That is not a date Dorvane can use.'));
  const {
    ok,
    notConnected,
    event,
    message,
    said: reason,
  } = await calendarCall('create', {
    summary,
    start: `${date}T10:00`,
    end: `${date}T11:00`,
    description: BLOCK_NOTE,
  });
  if (notConnected) return refused(CALENDAR_MISSING);
  if (ok) return done(said('Scheduled for {date}', { date }), event?.link ?? (event?.id || null));
  return notTaken('Google Calendar', reason ?? message);
}
