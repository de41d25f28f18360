// Google Meet: new links, and what Google kept of past meetings.
import { asList, asRecord } from '../../../../shared/basics/records.ts';
import { unverified } from '../../../agent/reasoning/goal/coverage.ts';
import { confirmed } from '../../../agent/tools/checked.ts';
import type { CheckedResult, ToolResult } from '../../../agent/tools/tool.ts';
import { str } from '../../connections/services/arguments.ts';
import { clip } from '../../connections/services/texts.ts';
import type { CallArguments } from '../frame/call-arguments.ts';
import { failedWith, lines } from '../frame/outcomes.ts';
import { serviceTool } from '../frame/service-tool.ts';
import type { Service } from '../frame/service.ts';

const MAX_TRANSCRIPT = 20_000;
const PAGE = { pageSize: 100 };
const NO_TRANSCRIPT =
  "This meeting has no Google transcript. Google makes one only on Workspace plans with transcripts turned on. If Dorvane's Meet notes was listening, the notes are in Dorvane's Meetings page.";

async function create(args: CallArguments, service: Service): Promise<CheckedResult> {
  args.takes();
  const request = { api: 'meetCreate', method: 'POST', path: '/spaces', body: {} } as const;
  const { meetingUri, meetingCode } = asRecord((await service.ask(request, 'making a Meet link')).body);
  if (!str(meetingUri)) failedWith('Google made no meeting link.');
  return confirmed(
    `New Google Meet link: ${str(meetingUri)} (code ${str(meetingCode)}). Nobody has been invited — share the link, or add it to a calendar event.`,
  );
}

async function records(args: CallArguments, service: Service): Promise<ToolResult> {
  args.takes('limit');
  const limit = args.limit(10, 25);
  const query = { pageSize: limit };
  const request = { api: 'meet', path: '/conferenceRecords', query } as const;
  const { body } = await service.ask(request, 'listing past meetings');
  const meetings = asList(asRecord(body).conferenceRecords).map((item) => {
    const { name, startTime, endTime } = asRecord(item);
    const end = str(endTime) || '(still going)';
    return `- ${str(startTime)} to ${end} — record ${str(name).replace(/^conferenceRecords\//, '')}`;
  });
  const head = `${meetings.length} past Google Meet meeting(s), newest first:`;
  return { ok: true, text: lines(head, meetings, 'No past Meet meetings on this account.', limit) };
}

function speakerNames(participants: unknown): Map<string, string> {
  return new Map(
    asList(asRecord(participants).participants).map((item) => {
      const { name, signedinUser, anonymousUser, phoneUser } = asRecord(item);
      return [str(name), str(asRecord(signedinUser ?? anonymousUser ?? phoneUser).displayName)];
    }),
  );
}

async function transcript(args: CallArguments, service: Service): Promise<ToolResult> {
  args.takes('record');
  const reason = '"record" is required — the id from google.meet records';
  const form = /^(?:conferenceRecords\/)?[\w-]{3,200}$/;
  const record = args.matching('record', form, reason).replace(/^conferenceRecords\//, '');
  const base = `/conferenceRecords/${record}`;
  const found = await service.ask({ api: 'meet', path: `${base}/transcripts` }, 'finding the transcript');
  const name = str(asRecord(asList(asRecord(found.body).transcripts)[0]).name);
  if (!name) return { ok: true, text: NO_TRANSCRIPT };

  const entriesPath = `${base}/transcripts/${encodeURIComponent(name.split('/').at(-1) ?? '')}/entries`;
  const [{ body }, participants] = await Promise.all([
    service.ask({ api: 'meet', path: entriesPath, query: PAGE }, 'reading the transcript'),
    service.peek({ api: 'meet', path: `${base}/participants`, query: PAGE }),
  ]);
  const names = speakerNames(participants?.body);
  const said = asList(asRecord(body).transcriptEntries).map((item) => {
    const { participant, text } = asRecord(item);
    return `${names.get(str(participant)) || 'someone'}: ${str(text)}`;
  });
  const text = lines(`Transcript of meeting ${record}:`, said, 'The transcript is empty.');
  return { ok: true, text: clip(text, MAX_TRANSCRIPT) };
}

export const meetTool = serviceTool({
  name: 'google.meet',
  service: 'meet',
  args: '{ "action": "create" | "records" | "transcript", "record"?: "…", "limit"?: 10 }',
  verifier: unverified('Google answers with the new link, and that is all there is to it'),
  reads: ['records', 'transcript'],
  // A link that nobody has been given yet.
  quiet: ['create'],
  actions: { create, records, transcript },
});
