// Zoom: coming meetings and cloud recordings.
import { asList, asRecord } from '../../../../shared/basics/records.ts';
import { DAY_MS, utcDayKey } from '../../../../shared/basics/time.ts';
import { confirmed } from '../../../agent/tools/checked.ts';
import type { CheckedResult, ToolResult } from '../../../agent/tools/tool.ts';
import { str } from '../../connections/services/arguments.ts';
import { localZone, minuteOf, zonedTime } from '../formats/times.ts';
import type { CallArguments } from '../frame/call-arguments.ts';
import { lines, need, proved, refused, unconfirmed } from '../frame/outcomes.ts';
import { serviceTool } from '../frame/service-tool.ts';
import type { Service } from '../frame/service.ts';

const SCHEDULED = 2;
const LISTED = 30;

function meetingText(item: unknown): string {
  const { topic, start_time: start, timezone, duration, join_url: link, id } = asRecord(item);
  return `"${str(topic)}" ${minuteOf(start)} (${str(timezone) || 'UTC'}), ${str(duration)} min — ${str(link)} — meeting ${str(id)}`;
}

function wholeNumber(
  args: CallArguments,
  key: string,
  fallback: number,
  [least, most]: [number, number],
  reason: string,
) {
  const count = args.isGiven(key) ? Number(args.values[key]) : fallback;
  return Number.isInteger(count) && count >= least && count <= most ? count : refused(reason);
}

async function list(args: CallArguments, service: Service): Promise<ToolResult> {
  args.takes();
  const request = { path: '/users/me/meetings', query: { type: 'upcoming', page_size: LISTED } };
  const { meetings } = asRecord((await service.ask(request, 'listing meetings')).body);
  const found = asList(meetings).map((meeting) => `- ${meetingText(meeting)}`);
  return {
    ok: true,
    text: lines(`${found.length} upcoming Zoom meeting(s):`, found, 'No upcoming Zoom meetings.', LISTED),
  };
}

async function recordings(args: CallArguments, service: Service): Promise<ToolResult> {
  args.takes('days');
  const reason = '"days" must be 1 to 30 — Zoom lists at most a month at a time';
  const days = wholeNumber(args, 'days', 30, [1, 30], reason);
  const now = Date.now();
  const query = { from: utcDayKey(now - days * DAY_MS), to: utcDayKey(now), page_size: LISTED };
  const { body } = await service.ask({ path: '/users/me/recordings', query }, 'listing recordings');
  const found = asList(asRecord(body).meetings).map((item) => {
    const { topic, start_time: start, recording_files: files, share_url: link } = asRecord(item);
    return `- "${str(topic)}" ${minuteOf(start)} — ${asList(files).length} file(s) — ${str(link)}`;
  });
  const head = `${found.length} recording(s) in the last ${days} days:`;
  return { ok: true, text: lines(head, found, 'No cloud recordings.', LISTED) };
}

async function create(args: CallArguments, service: Service): Promise<CheckedResult> {
  args.takes('topic', 'start', 'minutes', 'agenda');
  const topic = args.requiredText('topic', 200);
  const { dateTime, timeZone } = need(zonedTime(args.values.start, 'start', localZone()));
  const duration = wholeNumber(args, 'minutes', 30, [5, 1440], '"minutes" must be 5 to 1440');
  const agenda = args.text('agenda', 2000);
  const body = {
    topic,
    type: SCHEDULED,
    start_time: timeZone === 'UTC' ? `${dateTime}Z` : dateTime,
    timezone: timeZone,
    duration,
    ...(agenda && { agenda }),
    settings: { join_before_host: false, waiting_room: true },
  };
  const request = { method: 'POST', path: '/users/me/meetings', body } as const;
  const { id, join_url: link } = asRecord((await service.ask(request, 'scheduling the meeting')).body);
  const found = str(id) ? await service.peek({ path: `/meetings/${str(id)}` }) : null;
  if (!found?.ok || str(asRecord(found.body).topic) !== topic)
    return unconfirmed(
      `Scheduled "${topic}" — ${str(link)}`,
      'reading the meeting back did not show the same topic',
      'zoom.meetings list',
    );
  return proved(
    `Scheduled and read back: ${meetingText(found.body)}. Nobody has been invited — share the link, or put it on a calendar event.`,
    { claim: `the Zoom meeting "${topic}" exists, read back by id`, detail: str(link) },
  );
}

async function remove(args: CallArguments, service: Service): Promise<CheckedResult> {
  args.takes('meeting');
  const id = str(args.values.meeting).replace(/\s+/g, '');
  if (!/^\d{9,12}$/.test(id)) refused('"meeting" is required — the meeting id from zoom.meetings list');
  const path = `/meetings/${id}`;
  await service.ask({ method: 'DELETE', path }, 'cancelling the meeting');
  const found = await service.peek({ path });
  return found?.status === 404
    ? confirmed(`Deleted Zoom meeting ${id} — reading it back finds nothing.`)
    : unconfirmed(`Asked Zoom to delete meeting ${id}`, 'it can still be read back', 'zoom.meetings list');
}

export const zoomTool = serviceTool({
  name: 'zoom.meetings',
  service: 'zoom',
  args: '{ "action": "list" | "create" | "delete" | "recordings", "topic"?: "…", "start"?: "2026-10-02T15:00", "minutes"?: 30, "agenda"?: "…", "meeting"?: "85012345678", "days"?: 30 }',
  reads: ['list', 'recordings'],
  actions: { list, create, delete: remove, recordings },
});
