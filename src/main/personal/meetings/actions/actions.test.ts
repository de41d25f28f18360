// What leaves the program from a Wrap: to a stand-in for Gmail, and to a tool server made with the official SDK.
import { execFileSync } from 'node:child_process';
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { inEnglish } from '../../../../../test/support/in-english.ts';
import { startRecorder } from '../../../../../test/support/connections/service-recorder.ts';
import { agreeAtGoogle, installGoogle } from '../../../../../test/support/connections/use-google.ts';
import { consoleLines } from '../../../../../test/support/console-lines.ts';
import { useLocalApi } from '../../../../../test/support/local-api/use-local-api.ts';
import { participant, taskOf, wrapOf } from '../../../../../test/support/meetings/wraps.ts';
import type { PageBridge } from '../../../../shared/bridge/contract.ts';
import { asRecord, asString } from '../../../../shared/basics/records.ts';
import type { FollowUp, Wrap, WrapTask } from '../../../../shared/meetings/wrap.ts';
import { setConnected } from '../../../abilities/connections/connected-set.ts';
import { startMcpServers, stopMcpServers } from '../../../abilities/mcp/servers/servers.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { setIncognito } from '../../../core/store/incognito.ts';
import { registerMeetings, stopMeetings } from '../register.ts';
import { saveWrap } from '../store/meetings.ts';
import { savePerson } from '../store/people.ts';
import { loadWrap } from '../store/wrap-file.ts';

const api = useLocalApi();
let app: PageBridge;

const SERVER = path.resolve('test/support/mcp/task-server.ts');
const READ_MAIL = `
import email, email.policy, json, sys
mail = email.message_from_bytes(sys.stdin.buffer.read(), policy=email.policy.default)
print(json.dumps([mail['to'], mail['subject'], mail.get_content()]))`;

const task = (id: string, fields: Partial<WrapTask> = {}) =>
  taskOf({ id, title: `Task ${id}`, destination: 'linear', ...fields });

async function open(fields: Partial<Wrap>): Promise<void> {
  saveWrap(wrapOf(fields));
  await app.meet.open(fields.meetingId ?? 'mtg_1');
}

beforeEach(() => {
  consoleLines();
  const unregister = registerMeetings();
  app = api().host.openPage();
  savePerson({
    id: 'dana',
    names: ['Dana Lee'],
    role: null,
    company: null,
    handles: { email: 'dana@school.test', linear: 'dana' },
    confirmedByUser: true,
    lastSeenMeetingId: null,
    createdAt: '',
    updatedAt: '',
  });
  onTestFinished(async () => {
    stopMeetings();
    unregister();
    await stopMcpServers();
  });
});

/** A server of the user's with these tools, and the calls that it got. */
async function startTools(name: string, tools: string[]) {
  const folder = dataPath('tool-calls');
  mkdirSync(folder, { recursive: true });
  writeFileSync(path.join(folder, 'calls'), '');
  const command = { command: process.execPath, args: [SERVER, folder, ...tools] };
  await startMcpServers([{ id: 'mcp-1', name, enabled: true, ...command }]);
  return {
    allow: (which: number | 'all') => writeFileSync(path.join(folder, `allow-${which}`), ''),
    calls: () =>
      readFileSync(path.join(folder, 'calls'), 'utf8')
        .split('\n')
        .filter(Boolean)
        .map((line) => asRecord(asRecord(JSON.parse(line)).arguments)),
  };
}

it('takes no notes on a meeting that it would not keep', async () => {
  await open({});
  setIncognito(true);
  onTestFinished(() => void setIncognito(false));
  await expect(app.meet.setThoughts('mtg_1', 'ask Dana')).rejects.toThrow('read-only');
});

it('files tasks one after another, each recorded at once, and keeps an edit made meanwhile', async () => {
  const tools = await startTools('Linear', ['create_issue']);
  await open({
    tasks: [
      task('1'),
      task('2'),
      task('3'),
      task('4', { mine: true }),
      task('5', { destination: 'none' }),
      task('6', { risk: 'external' }),
    ],
  });
  expect(await app.meet.destinations()).toEqual(['linear']);
  const assigned = app.meet.assignAll();
  await vi.waitFor(() => expect(tools.calls()).toHaveLength(1));
  await app.meet.updateTask('2', { status: 'dismissed' });
  await app.meet.setThoughts('mtg_1', 'ask Dana');
  tools.allow(1);
  await vi.waitFor(() => expect(tools.calls()).toHaveLength(2));
  // A kill here would leave this on the disk.
  expect(loadWrap('mtg_1')).toMatchObject({
    thoughts: 'ask Dana',
    tasks: [
      { status: 'assigned', externalRef: 'https://tasks.test/T-1' },
      { status: 'dismissed' },
      { status: 'proposed' },
      {},
      {},
      { status: 'proposed' },
    ],
  });
  // Another meeting becomes the open one, and stays it.
  await open({ meetingId: 'mtg_2' });
  tools.allow('all');
  expect(inEnglish(await assigned)).toMatchObject({ ok: true, done: 2, message: 'Assigned 2 tasks' });
  expect(tools.calls()).toMatchObject([{ title: 'Task 1', assignee: 'dana' }, { title: 'Task 3' }]);
  expect((await app.meet.wrap())?.meetingId).toBe('mtg_2');
  expect(loadWrap('mtg_1')?.tasks[2]?.status).toBe('assigned');
});

it('does not bring a meeting back that was deleted while its task was filed', async () => {
  const tools = await startTools('Linear', ['create_issue']);
  await open({ tasks: [task('1')] });
  const assigned = app.meet.assign('1');
  await vi.waitFor(() => expect(tools.calls()).toHaveLength(1));
  await app.meet.deleteMeeting('mtg_1');
  tools.allow('all');
  expect((await assigned).ok).toBe(true);
  expect([loadWrap('mtg_1'), await app.meet.meetings()]).toEqual([null, []]);
});

it('says that a draft was made, and does not take the recap for sent', async () => {
  const tools = await startTools('Gmail', ['create_draft']);
  tools.allow('all');
  await open({ recap: { subject: 'Recap', body: 'Hi', to: [] } });
  expect(inEnglish((await app.meet.sendRecap(['dana@school.test'])).message)).toMatch(/^A draft/);
  expect(loadWrap('mtg_1')?.status).toBe('draft');
});

it('mails the recap from the connected Gmail, once the button is pressed', async () => {
  await installGoogle(api());
  const gmail = await startRecorder(['googleMail'], () => ({ body: { id: 'm1' } }));
  await agreeAtGoogle('scope=gmail');
  setConnected('gmail', true);
  onTestFinished(() => setConnected('gmail', false));
  const participants = [
    participant('You', { source: 'mic', personId: 'self' }),
    participant('Dana Lee', { personId: 'dana' }),
    participant('Sam'),
  ];
  const draft: FollowUp = {
    id: 'f',
    channel: 'gmail',
    // It was saved after the draft was written.
    recipients: [{ name: 'Dana Lee', personId: 'dana', address: null }],
    subject: 'Notes',
    body: 'Hello',
    risk: 'external',
    status: 'draft',
    taskIds: [],
  };
  await open({
    participants,
    recap: { subject: 'خلاصة اجتماع الميزانية', body: 'مرحبًا\nتم الاتفاق', to: [] },
    followUps: [draft],
  });
  const { to, missing } = await app.meet.recapRecipients();
  expect([to, missing, gmail.requests]).toEqual([['dana@school.test'], ['Sam'], []]);

  expect(inEnglish(await app.meet.sendRecap(to))).toMatchObject({
    ok: true,
    message: 'Sent from your Gmail to 1 person',
  });
  const raw = Buffer.from(asString(asRecord(gmail.requests[0]?.body).raw), 'base64url');
  const read: unknown = JSON.parse(
    execFileSync('python3', ['-c', READ_MAIL], { input: raw, encoding: 'utf8' }),
  );
  expect(read).toEqual([
    'dana@school.test',
    'خلاصة اجتماع الميزانية',
    expect.stringMatching(/^مرحبًا\r?\nتم الاتفاق/),
  ]);
  expect(loadWrap('mtg_1')?.status).toBe('final');

  expect(await app.meet.followUp('mtg_1', 'f', null)).toMatchObject({
    ok: true,
    wrap: { followUps: [{ status: 'sent', recipients: [{ address: 'dana@school.test' }] }] },
  });
  expect(inEnglish(await app.meet.followUp('mtg_1', 'f', null))).toMatchObject({
    ok: false,
    message: 'That one has already gone.',
  });
  expect(gmail.requests).toHaveLength(2);
});
