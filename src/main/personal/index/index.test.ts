// The index in a running program: real stores, the real worker, and what both leave on disk.
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { putFile } from '../../../../test/support/agent/files.ts';
import { consoleLines } from '../../../../test/support/console-lines.ts';
import { putFile as putDataFile } from '../../../../test/support/data-folder.ts';
import { focusIn } from '../../../../test/support/dictation/focus-context.ts';
import { openIndex } from '../../../../test/support/index/open-index.ts';
import { transcript } from '../../../../test/support/dictation/transcripts.ts';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { speedUpClock } from '../../../../test/support/fast-clock.ts';
import { lineAt, participant, wrapOf } from '../../../../test/support/meetings/wraps.ts';
import { emptyAgentView } from '../../../shared/agent/run.ts';
import { buildIndex } from '../../abilities/files/chunk-index/build.ts';
import { memoryDir } from '../../agent/memory/folder.ts';
import { addFact } from '../../agent/memory/items/store.ts';
import { saveFacts } from '../../agent/memory/sections/save.ts';
import { clearRuns, deleteSession, recordRun } from '../../agent/store/runs.ts';
import { activities } from '../../core/lifecycle/activity.ts';
import { readData } from '../../core/store/data/data-file.ts';
import { historyArchiver, updateTranscript, upsertTranscript } from '../../core/store/data/history.ts';
import { dataPath } from '../../core/store/data-folder.ts';
import { setIncognito } from '../../core/store/incognito.ts';
import { lastFocusContext } from '../../shell/panels/bar/bar-window.ts';
import { deleteMeeting, saveWrap } from '../meetings/store/meetings.ts';
import { addNoteReturning, deleteNote, updateNote } from '../notes/store/notes.ts';
import { createReminder } from '../notes/store/reminders.ts';
import { graph } from './process/graph.ts';
import { registerIndex, stopIndex } from './register.ts';
import { ingest } from './store/ingest.ts';
import { catchUpIndex, startGraphSync } from './sync/sync.ts';

const host = useFakeHost();

const IN_SLACK = focusIn('slack', { title: 'acme', kind: 'chat' });

async function startNow(): Promise<void> {
  startGraphSync(0);
  expect(await graph.whenReady()).toBe(true);
}

beforeEach(() => {
  setIncognito(false);
  onTestFinished(registerIndex());
  onTestFinished(stopIndex);
});

/** The ids of what answers a question, as an answer would cite it. */
async function cited(question: string): Promise<string[]> {
  return (await graph.retrieve({ question }))?.keys ?? [];
}

const run = (id: string, task: string, result: string) => ({
  id,
  taskId: null,
  task,
  startedAt: new Date().toISOString(),
  ms: 60_000,
  ok: true,
  result,
  steps: [],
  usage: emptyAgentView().usage,
});

function dictate(id: string, correctedText: string): void {
  upsertTranscript(transcript(id, { timestamp: new Date().toISOString(), rawText: '', correctedText }));
}

test('finds what was said, done and met, in other forms of its words, and nothing of it lies in the clear', async () => {
  lastFocusContext.override(() => IN_SLACK);
  const path = putFile('contracts/Lease.txt', 'The landlord renovates the balcony.\n'.repeat(300));
  await buildIndex(path);
  saveFacts(memoryDir(), [
    { text: 'Omar prefers espresso', source: 'typed', about: 'Omar', category: 'people' },
  ]);
  addFact('The garage code is kept by Nadia', 'people');
  recordRun(run('r1', 'Draft the brochure', 'Saved C:\\work\\Brochure.docx'));
  const startedAt = new Date().toISOString();
  saveWrap(
    wrapOf({
      startedAt,
      title: 'Launch',
      words: 'we agreed on the velvet curtains',
      participants: [participant('Hoda')],
    }),
  );
  const { note } = addNoteReturning('The plumber repairs radiators');
  const reminder = createReminder({ text: 'Water the orchids', dueAt: Date.now() });
  await startNow();
  dictate('d1', 'Please send the invoices to Zamalek');
  dictate('d2', 'ابعت الملفات للشركة في المعادي');
  setIncognito(true);
  dictate('d3', 'The surprise party is on Friday');
  setIncognito(false);

  const answers = {
    'who gets an invoice': 'dict:d1',
    'الشركة والملف': 'dict:d2',
    'what did I type in Slack': 'dict:d1',
    'balconies renovated by landlords': 'doc:',
    espressos: 'mem:s-',
    garages: 'mem:s-',
    brochures: 'run:r1',
    'the radiator': `note:${note?.id}`,
    'orchid watering': `rem:${reminder.id}`,
    curtain: 'mtg_1@00:00',
  };
  for (const [question, key] of Object.entries(answers))
    await expect
      .poll(() => cited(question), { message: question })
      .toContainEqual(expect.stringContaining(key));
  expect(await cited('surprise party')).not.toContainEqual(expect.stringContaining('d3'));

  await graph.backup();
  const names = readdirSync(dataPath('graph'));
  expect(names).toEqual(expect.arrayContaining(['graph.db', 'graph.db-wal', 'graph.bak.db']));
  const secrets =
    /zamalek|invoice|slack|landlord|lease|omar|espresso|nadia|brochure|launch|curtain|hoda|plumber|orchid/i;
  for (const name of names)
    expect(readFileSync(join(dataPath('graph'), name), 'latin1')).not.toMatch(secrets);
});

test('follows what is changed and deleted', async () => {
  speedUpClock();
  recordRun(run('r1', 'Draft the brochure', 'Done'));
  recordRun(run('r2', 'Book the ferry', 'Done'));
  const wrap = wrapOf({
    segments: [lineAt(0, 1000, 'the velvet curtains'), lineAt(2000, 3000, 'the marble floor')],
  });
  saveWrap(wrap);
  await startNow();
  dictate('d1', 'The dentist is in Zamalek');
  await expect.poll(() => cited('marble floors')).toContain('mtg_1@00:02');
  await expect.poll(() => cited('ferry brochure')).toEqual(expect.arrayContaining(['run:r1', 'run:r2']));

  updateTranscript('d1', { correctedText: 'The dentist is in Giza' });
  await expect.poll(() => cited('Giza')).toContain('dict:d1');
  expect(await cited('Zamalek')).toEqual([]);
  deleteSession('r1');
  await expect.poll(() => cited('ferry brochure')).not.toContain('run:r1');
  expect(await cited('ferry brochure')).toContain('run:r2');
  clearRuns();
  await expect.poll(() => cited('ferry brochure')).toEqual([]);

  const id = addNoteReturning('The plumber comes on Monday').note!.id;
  await expect.poll(() => cited('plumber')).toContain(`note:${id}`);
  updateNote(id, { text: 'The electrician comes on Monday' });
  await expect.poll(() => cited('electrician')).toContain(`note:${id}`);
  expect(await cited('plumber')).toEqual([]);
  deleteNote(id);
  await expect.poll(() => cited('electrician')).toEqual([]);

  // A meeting is written anew: what it no longer holds must not be cited.
  saveWrap({ ...wrap, segments: wrap.segments.slice(0, 1) });
  await expect.poll(() => cited('marble floors')).toEqual([]);
  expect(await cited('curtains')).toContain('mtg_1@00:00');
  deleteMeeting('mtg_1');
  await expect.poll(() => cited('curtains')).toEqual([]);
});

test('a note that is deleted while it waits to be taken in stays out', async () => {
  speedUpClock();
  const [gone = '', kept] = ['The plumber has the key', 'The electrician has the plans'].map(
    (text) => addNoteReturning(text).note?.id,
  );
  let isRecording = false;
  onTestFinished(activities.override('recording', () => isRecording));
  const { revs } = graph;
  const compare = vi.spyOn(graph, 'revs').mockImplementationOnce(async (...args) => {
    isRecording = true;
    return revs(...args);
  });
  await startNow();
  await expect.poll(() => compare.mock.settledResults[0]?.type).toBe('fulfilled');
  deleteNote(gone);
  await catchUpIndex();
  const takeIn = vi.spyOn(graph, 'ingestNow');
  isRecording = false;
  await expect.poll(() => takeIn.mock.settledResults[0]?.type).toBe('fulfilled');
  expect(await cited('the plumber and the electrician')).toEqual([`note:${kept}`]);
});

test('comes back when its process dies, with whole batches, and gives up after the fourth time', async () => {
  // Only the wait before each new start is cut short: on a busy machine a fast clock would forget the first time.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  onTestFinished(() => void vi.useRealTimers());
  const lines = consoleLines();
  await startNow();
  async function kill(): Promise<void> {
    host().workers.spawned.at(-1)!.kill();
    await expect.poll(graph.ready).toBe(false);
    vi.advanceTimersByTime(2000);
  }
  const ids = Array.from({ length: 4000 }, (_, at) => `note:${at}`);
  const nodes = ids.map(
    (id) => ({ id, kind: 'note', ts: 1, src: 'test', body: { text: `budget ${id}` } }) as const,
  );

  const stored = graph.ingestNow({ nodes });
  await new Promise((resolve) => setImmediate(resolve));
  await kill();
  expect(await stored).toBeNull();
  expect([0, ids.length]).toContain((await graph.has(ids))?.length);

  await graph.ingestNow({ nodes });
  // As if the tokenizer had changed: the search rows are made anew after the next start.
  await graph.setMeta('tokenizer_fp', 'old');
  await kill();
  expect(await graph.stats()).toMatchObject({ rebuilt: false });
  await kill();
  await expect.poll(async () => (await graph.stats())?.rebuilt).toBe(true);
  expect(await cited('3999')).toEqual(['note:3999']);

  await kill();
  await expect.poll(() => graph.status().state).toBe('failed');
  expect(lines.join('\n')).toContain('off for this session: the graph process stopped 3 times');
  expect(await graph.retrieve({ question: 'budget' })).toBeNull();
  dictate('d1', 'Still here');
  expect(readData().transcripts).toHaveLength(1);
});

test('old dictations leave the history once the index has them, and are found after a restart', async () => {
  putDataFile('flow-data.json', {
    transcripts: Array.from({ length: 1600 }, (_, at) =>
      transcript(`old-${at}`, { correctedText: `lemon${at}` }),
    ),
  });
  await startNow();
  dictate('d1', 'One more');
  await expect.poll(() => readData().transcripts.every(({ id }) => graph.isArchived(id))).toBe(true);
  dictate('d2', 'Another');
  expect(readData().transcripts).toHaveLength(1500);
  await stopIndex();
  await startNow();
  expect(await cited('lemon1599')).toEqual(['dict:old-1599']);
});

test('what leaves a full history while the index cannot run is found once it does', async () => {
  putDataFile('flow-data.json', {
    transcripts: Array.from({ length: 3100 }, (_, at) =>
      transcript(`old-${at}`, { correctedText: `lemon${at}` }),
    ),
  });
  dictate('d1', 'One more');
  expect(readData().transcripts).toHaveLength(3000);
  await startNow();
  dictate('d2', 'Another');
  await expect.poll(() => graph.isArchived('old-3099')).toBe(true);
  expect(await cited('lemon3099')).toEqual(['dict:old-3099']);
  dictate('d3', 'The last');
  expect(readdirSync(dataPath())).not.toContain('history-waiting.json');
});

test('sets an index of another install key aside, and fills the new one from its sources', async () => {
  const foreign = openIndex(dataPath('graph'));
  ingest(foreign, { nodes: [{ id: 'note:1', kind: 'note', ts: 1, src: 'note', body: { text: 'Giza' } }] });
  foreign.close();
  dictate('d1', 'The dentist is in Giza');
  await startNow();
  await expect.poll(() => cited('Giza')).toEqual(['dict:d1']);
  expect(graph.status().stats?.recovered).toBe('sealed with another key');
  expect(readdirSync(dataPath('graph')).join()).toContain('graph.orphan-');
});

test('is off when it is switched off, and holds nothing back', async () => {
  vi.stubEnv('DORVANE_FF_GRAPH', 'OFF');
  startGraphSync(0);
  expect(await graph.whenReady()).toBe(false);
  expect(graph.status()).toMatchObject({ state: 'off', reason: 'turned off (DORVANE_FF_GRAPH=0)' });
  expect([await graph.retrieve({ question: 'budget' }), historyArchiver.current?.()]).toEqual([null, null]);
});
