// Handing a task to a teammate, blocking time for one's own, and mailing the recap.
import { said } from '../../../../shared/language/said.ts';
import type { TaskDestination } from '../../../../shared/meetings/records.ts';
import type { Wrap, WrapTask } from '../../../../shared/meetings/wrap.ts';
import { isConnected } from '../../../abilities/connections/connected-set.ts';
import { logger } from '../../../core/log/logger.ts';
import { listPeople } from '../store/people.ts';
import { checkHandles, DESTINATION_NAMES } from './handles.ts';
import { type ActionResult, refused } from './result.ts';
import { BLOCK_NOTE, calendarBlock, CALENDAR_MISSING, linearIssue, sendGmail } from './service-sends.ts';
import { taskDescription } from './task-text.ts';
import { callTool, destinationTool } from './tool-servers.ts';

const DESTINATIONS: readonly TaskDestination[] = ['notion', 'linear', 'gmail', 'calendar'];
/** Notion takes tasks only through a server of the user's. */
const CONNECTABLE: readonly TaskDestination[] = ['linear', 'gmail', 'calendar'];

const canSendTo = (service: TaskDestination) => CONNECTABLE.includes(service) && isConnected(service);

function missing(destination: TaskDestination): ActionResult {
  if (destination === 'none') return refused(said('Say where this task goes first.'));
  if (destination === 'notion')
    return refused(said('Notion is not set up for meeting tasks. Add its MCP server in Settings.'));
  const service = DESTINATION_NAMES[destination];
  return refused(
    said('{service} is not connected here. Ask the agent to do it — it uses {service} in your own browser.', {
      service,
    }),
  );
}

/** Those that a task can go to now. */
export function availableDestinations(): TaskDestination[] {
  return DESTINATIONS.filter((destination) => canSendTo(destination) || destinationTool(destination));
}

/** Which services send a follow-up as the user. */
export function firstPartyChannels(): { gmail: boolean; slack: boolean } {
  return { gmail: isConnected('gmail'), slack: isConnected('slack') };
}

export async function assignTask(task: WrapTask, wrap: Wrap): Promise<ActionResult> {
  const { destination, ownerPersonId, ownerName, title, due } = task;
  const people = listPeople();
  // A handle may have been set or taken away since the Wrap was written.
  const blocked = checkHandles([task], people)[0]?.blocked;
  if (blocked) return refused(blocked);

  const person = people.find(({ id }) => id === ownerPersonId);
  const tool = destinationTool(destination);
  if (destination === 'linear' && canSendTo('linear')) {
    const filed = await linearIssue(task, wrap, person);
    if (filed.ok || !tool) return filed;
    logger('meet').warn('the Linear connection could not file a task — trying the tool server');
  }
  if (!tool) return missing(destination);
  const description = taskDescription(task, wrap);
  const { linear, notion } = person?.handles ?? {};
  const args = {
    title,
    name: title,
    description,
    content: description,
    ...(due && { dueDate: due, due_date: due, due }),
    ...(destination === 'linear' && linear && { assigneeId: linear, assignee: linear }),
    ...(destination === 'notion' && notion && { assignee: notion }),
  };
  const service = DESTINATION_NAMES[destination];
  return callTool(tool, args, said('Assigned to {name} in {service}', { name: ownerName, service }));
}

export async function scheduleTask(task: WrapTask, date = task.due): Promise<ActionResult> {
  if (!date) return refused(said('No date for this one — say when, or pick one.'));
  if (canSendTo('calendar')) return calendarBlock(task, date);
  const tool = destinationTool('calendar');
  if (!tool) return refused(CALENDAR_MISSING);
  const { title } = task;
  const [start, end] = [`${date}T10:00:00`, `${date}T11:00:00`];
  const args = { summary: title, title, description: BLOCK_NOTE, start, startTime: start, end, endTime: end };
  return callTool(tool, args, said('Scheduled for {date}', { date }));
}

/** `sent` is false also when a draft was made, which the user still has to send. */
export async function sendRecap(
  { recap }: Wrap,
  recipients: readonly string[],
): Promise<ActionResult & { sent: boolean }> {
  const unsent = (result: ActionResult) => ({ ...result, sent: false });
  if (!recap) return unsent(refused(said('There is no recap to send.')));
  const to = recipients.map((address) => address.trim()).filter(Boolean);
  if (to.length === 0) return unsent(refused(said('Nobody to send it to yet.')));
  const { subject, body } = recap;
  if (canSendTo('gmail')) {
    const result = await sendGmail(to, subject, body);
    return { ...result, sent: result.ok };
  }
  const tool = destinationTool('gmail');
  if (!tool)
    return unsent(
      refused(
        said('Gmail is not connected here. Ask the agent to send it — it uses Gmail in your own browser.'),
      ),
    );
  const success = tool.drafts
    ? said('A draft of the recap was made. It goes out when you send it there.')
    : to.length === 1
      ? said('Recap sent to 1 person')
      : said('Recap sent to {count} people', { count: to.length });
  const result = await callTool(
    tool,
    { to, recipients: to, subject, body, text: body, message: body },
    success,
  );
  return { ...result, sent: result.ok && !tool.drafts };
}

/** Addresses of the others in the meeting, and the names of those without one. */
export function recapRecipients({ participants }: Pick<Wrap, 'participants'>): {
  to: string[];
  missing: string[];
} {
  const people = listPeople();
  const others = participants
    .filter(({ source }) => source !== 'mic')
    .map(({ name, personId }) => ({
      name,
      address: people.find(({ id }) => id === personId)?.handles.email?.trim() ?? '',
    }));
  return {
    to: [...new Set(others.map(({ address }) => address).filter(Boolean))],
    missing: others.filter(({ address }) => !address).map(({ name }) => name),
  };
}
