import fs from 'node:fs';
import { describe, expect, it } from 'vitest';
import { consoleLines } from '../../../../test/support/console-lines.ts';
import { queuedFeedbackCount, useTelemetryReceiver } from '../../../../test/support/telemetry-receiver.ts';
import {
  CONTENT_FIELDS,
  EXEMPT_TYPES,
  NOT_CONTENT,
  TEXTY,
} from '../../../shared/telemetry/content-fields.ts';
import { EVENT_SCHEMA, isEventType } from '../../../shared/telemetry/event-schema.ts';
import { dataPath } from '../store/data-folder.ts';
import { setIncognito } from '../store/incognito.ts';
import { setSettings } from '../store/settings.ts';
import { captureCorrection, holdClipForCorrection } from './correction-pairs.ts';
import { eventLine } from './event-line.ts';
import { emit, onEmitted } from './events.ts';
import {
  noteImprovedCorrection,
  noteImprovedDictation,
  noteImprovedRun,
  noteLibraryRulesFired,
} from './improvement/hooks.ts';
import { sendDue } from './improvement/queue.ts';
import { queueAudio } from './outbox/audio-queue.ts';
import { flushAndDrain } from './outbox/drain.ts';
import { queueFeedback } from './outbox/feedback-queue.ts';
import { queueRun } from './runs.ts';
import { noteDictationEdited, noteFailedSteps, noteLogLine } from './signals/signals.ts';
import { drainSkillLedger, noteSkillRun } from './skill-ledger.ts';
import { noteUse } from './usage.ts';

const PLANTED = [
  'zanzibar',
  'mona@clinic.example',
  'https://clinic.example/chart',
  'sk-live-4f9a8b7c',
  'الزنجبار',
];
const SECRET = `Tell ${PLANTED.join(' ')}`;
const EVENT_TYPES = Object.keys(EVENT_SCHEMA).filter(isEventType);

const STEPS = [
  { tool: 'page.click', ok: false, ms: 40, errorCode: 'NO_TARGET', summary: SECRET, error: SECRET },
  { tool: 'zanzibar.open', ok: true, ms: 5, summary: SECRET },
  { tool: 'mcp.zanzibar.read', ok: true, ms: 5, summary: SECRET },
];
const RUN = {
  id: 'run-12345678',
  task: SECRET,
  result: SECRET,
  ok: true,
  steps: STEPS,
  ms: 900,
  startedAt: new Date().toISOString(),
  skillPin: 'forms@2',
};

/** Everything that features report, made of the user's words wherever words go in. */
async function reportEverything(): Promise<void> {
  for (const type of EVENT_TYPES.filter((each) => !EXEMPT_TYPES.includes(each))) {
    const content = [...(CONTENT_FIELDS[type] ?? []), 'notInTheSchema'];
    emit(type, Object.fromEntries(content.map((field) => [field, SECRET])));
  }
  noteUse('note', 'quick');
  noteLogLine('ERROR', `[dictation] transcription failed: ${SECRET}`);
  noteDictationEdited(SECRET, `${SECRET} today`);
  noteFailedSteps(RUN.id, STEPS);
  noteSkillRun(RUN);
  await queueRun(RUN);
  queueAudio(Buffer.from(SECRET), 'audio/webm', 900, 'd');
  holdClipForCorrection('t1', Buffer.from(SECRET), 'audio/webm', 900, 'ar');
  captureCorrection('t1', SECRET, `${SECRET} today`);
  noteLibraryRulesFired(['zanzibar -> Zanzibar']);
  noteImprovedDictation('t1', {
    text: SECRET,
    mode: SECRET,
    surface: SECRET,
    process: 'zanzibar.exe',
    words: 6,
  });
  noteImprovedCorrection('t1', SECRET, SECRET.replace('zanzibar', 'Zanzibari'), SECRET);
  noteImprovedRun({
    ...RUN,
    startedBy: SECRET,
    calls: [{ tool: 'app.open', args: { app: 'zanzibar', url: PLANTED[2] } }],
  });
  queueFeedback({ kind: 'bug', text: 'The kumquat is broken' });
}

async function sendEverything(): Promise<void> {
  fs.mkdirSync(dataPath('improve'), { recursive: true });
  fs.writeFileSync(dataPath('improve', 'state.json'), '{"nextAt":1}');
  await Promise.all([flushAndDrain(), sendDue(), drainSkillLedger()]);
}

it('counts every field that sounds like text as content, unless it is cleared by name', () => {
  for (const type of EVENT_TYPES.filter((each) => !EXEMPT_TYPES.includes(each))) {
    const texty = EVENT_SCHEMA[type].filter((field) => TEXTY.test(field) && !NOT_CONTENT.includes(field));
    expect(CONTENT_FIELDS[type] ?? [], type).toEqual(expect.arrayContaining(texty));
  }
});

it('writes fields in schema order, keeps null, and refuses a payload that names what is never collected', () => {
  const logged = consoleLines();
  const line = eventLine('dictation.completed', {
    wordCount: 3,
    cleaned: SECRET,
    mode: null,
    language: undefined,
  });
  expect(line).toMatch(
    /^{"id":"[\w-]{36}","type":"dictation.completed","v":1,"session":"[\w-]{36}","ts":"[^"]+Z","payload":{"mode":null,"wordCount":3}}$/,
  );
  expect(eventLine('constructor', {})).toBeNull();
  expect(eventLine('feedback.sent', { text: 'Hi', pcm: 1, audio: undefined })).toBeNull();
  expect(logged).toEqual([
    '[events] refusing to record feedback.sent: it carried audio, which is never collected',
  ]);
});

describe('with consent', () => {
  const receiver = useTelemetryReceiver();
  const paths = () => [...new Set(receiver().uploads.map(({ path }) => path))].sort();

  it("uploads none of the user's words, addresses or keys, but for the text of their feedback", async () => {
    await reportEverything();
    await sendEverything();

    expect(paths()).toEqual(['/api/events', '/api/improve', '/api/runs', '/api/skills/repair-events']);
    expect(
      new Set(
        receiver()
          .taken()
          .map(({ type }) => type),
      ),
    ).toEqual(new Set(EVENT_TYPES));
    expect(receiver().taken('/api/improve')).toMatchObject([
      { events: [{ t: 'dict' }, { t: 'corr' }, { t: 'run' }] },
    ]);
    const everything = receiver()
      .uploads.map(
        ({ text, headers }) =>
          text +
          JSON.stringify(headers) +
          Buffer.from(String(headers['x-dorvane-run']), 'base64url').toString(),
      )
      .join('\n')
      .toLowerCase();
    for (const planted of [...PLANTED, 'clinic']) expect(everything).not.toContain(planted);
    expect(everything).toContain('the kumquat is broken');
    expect(
      receiver().uploads.find(({ path }) => path === '/api/improve')?.headers.authorization,
    ).toBeUndefined();
  });

  it('in incognito tells no listener, and sends only improvement events and feedback', async () => {
    const heard: string[] = [];
    const stopListening = onEmitted((type) => heard.push(type));
    setIncognito(true);
    await reportEverything();
    stopListening();
    await sendEverything();
    setIncognito(false);
    await sendEverything();

    expect(heard).toEqual([]);
    expect(paths()).toEqual(['/api/events', '/api/improve']);
    expect(receiver().taken()).toMatchObject([{ type: 'feedback.sent' }]);
  });

  it('deletes waiting improvement events when they are switched off, and queues no more', async () => {
    noteImprovedDictation('t1', { words: 3 });
    setSettings({ shareImprovementData: false });
    noteImprovedDictation('t2', { words: 3 });
    setSettings({ shareImprovementData: true });
    await sendEverything();
    expect(paths()).toEqual([]);
    expect(fs.readdirSync(dataPath('improve'))).toEqual(['state.json']);
  });
});

describe('without consent', () => {
  const receiver = useTelemetryReceiver({ policyAcknowledged: false, datasetConsent: true });

  it('sends nothing and keeps only the feedback and whose it is, while listeners still hear everything', async () => {
    const heard: unknown[] = [];
    const undo = [
      onEmitted(() => {
        throw new Error('a broken listener');
      }),
      onEmitted((_type, payload) => heard.push(payload.transcript)),
    ];
    await reportEverything();
    for (const stop of undo) stop();
    await sendEverything();

    expect(heard).toContain(SECRET);
    expect(receiver().uploads).toEqual([]);
    expect(fs.readdirSync(dataPath('outbox'))).toEqual(['feedback', 'owner']);
    expect(queuedFeedbackCount()).toBe(1);
  });
});
