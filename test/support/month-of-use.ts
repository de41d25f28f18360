// What somebody has in Dorvane after a month: something on every page. Call it where a store can be written.
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { createCredential } from '../../src/main/abilities/credentials/vault/vault.ts';
import { createFolder } from '../../src/main/abilities/folders/store/folders.ts';
import { addText } from '../../src/main/abilities/folders/store/items.ts';
import { addConclusion } from '../../src/main/abilities/skills/learning/conclusions.ts';
import { userSkills } from '../../src/main/abilities/skills/own/user-skills.ts';
import { addFact } from '../../src/main/agent/memory/items/store.ts';
import { saveTask } from '../../src/main/agent/store/routines.ts';
import { recordRun } from '../../src/main/agent/store/runs.ts';
import { addRoutine, addVoiceShortcut } from '../../src/main/assistant/commands/shortcuts/store.ts';
import { writeLexicon } from '../../src/main/core/store/data/lexicon.ts';
import { readData, writeData } from '../../src/main/core/store/data/data-file.ts';
import { dataPath } from '../../src/main/core/store/data-folder.ts';
import { askChats } from '../../src/main/personal/ask/chats/ask-chats.ts';
import { saveWrap } from '../../src/main/personal/meetings/store/meetings.ts';
import { addNoteReturning } from '../../src/main/personal/notes/store/notes.ts';
import { createReminder } from '../../src/main/personal/notes/store/reminders.ts';
import { flushLibrary, openBook } from '../../src/main/personal/reader/library/library.ts';
import { rememberSong } from '../../src/main/studio/music/history/history.ts';
import { jobFolders } from '../../src/main/work/jobs/host/stores.ts';
import { DEFAULT_BUDGET } from '../../src/main/work/jobs/planning/plan.ts';
import { newMilestone } from '../../src/main/work/jobs/record/model.ts';
import { emptyAgentView } from '../../src/shared/agent/run.ts';
import { DAY_MS, HOUR_MS, MINUTE_MS } from '../../src/shared/basics/time.ts';
import { fillPlaceholders, joined, said } from '../../src/shared/language/said.ts';
import { lexiconOf, MINED } from './dictation/lexicon.ts';
import { lineAt, participant, wrapOf } from './meetings/wraps.ts';

export const MEETING = 'mtg_budget';
export const QUESTION = 'What did we decide about the spring budget?';
const now = () => Date.now();
const ago = (ms: number) => new Date(now() - ms).toISOString();
/** A local time of day, so many days from today. */
function at(days: number, hour: number): number {
  const day = new Date();
  day.setDate(day.getDate() + days);
  return day.setHours(hour, 0, 0, 0);
}

function seedNotes(): void {
  const notes: [text: string, source: string, daysAgo: number][] = [
    [
      'Offsite venues\n\nThe harbour house is free on the 14th and sleeps twelve. Ask Lina about the boat.',
      'voice',
      0,
    ],
    ['أفكار للعرض: نبدأ بقصة العميل، ثم الأرقام، ثم الخطوة التالية.', 'voice', 1],
    ['Questions for the accountant\n\n- VAT on the new invoices\n- When the March return is due', 'typed', 3],
    ['Gift ideas for Mona: the blue teapot, or tickets for the concert in June.', 'typed', 9],
  ];
  for (const [text, source, days] of notes.toReversed()) {
    addNoteReturning(text, source, now() - days * DAY_MS - HOUR_MS);
  }
  createReminder({ text: 'Call the bank about the loan', dueAt: at(1, 10) });
  createReminder({ text: 'Send the weekly numbers to Sara', dueAt: at(2, 9), repeat: 'weekly' });
  createReminder({ text: 'موعد طبيب الأسنان', dueAt: at(4, 16) });
  createReminder({ text: 'Wake up', dueAt: at(1, 7), repeat: 'weekdays', alarm: true });
}

function seedMeetings(): void {
  const people = [
    participant('You', { personId: 'self', source: 'mic', confidence: 1 }),
    participant('Lina Haddad', { personId: 'lina', source: 'memory', role: 'Finance', confidence: 1 }),
    participant('Omar Saleh', { personId: 'omar', confidence: 0.8 }),
  ];
  const said = (personId: string, speaker: string) => ({ personId, speaker, speakerConfidence: 1 });
  const lina = said('lina', 'Lina Haddad');
  const omar = said('omar', 'Omar Saleh');
  const you = { ...said('self', 'You'), channel: 'mic' as const };
  const lines = [
    lineAt(2000, 9000, 'Good morning. Shall we begin with the budget for the spring campaign?', lina),
    lineAt(10_000, 21_000, 'Yes. We have spent forty percent, and the results are ahead of the plan.', you),
    lineAt(
      22_000,
      34_000,
      'Then let us move ten thousand from print to video. The new film does better than the posters.',
      omar,
    ),
    lineAt(
      36_000,
      44_000,
      'Agreed. I will send you the new split by Thursday, and you check it with the agency.',
      lina,
    ),
    lineAt(46_000, 55_000, 'I will book the studio for the second film this week.', you),
    lineAt(57_000, 66_000, 'Who tells the printers? They wait for our order.', omar),
  ];
  const task = {
    ownerPersonId: null,
    mine: false,
    due: null,
    duePhrase: null,
    destination: 'none' as const,
    sourceSegmentId: null,
    confidence: 0.9,
    status: 'proposed' as const,
    risk: 'private' as const,
    blocked: null,
    rulesApplied: [],
    externalRef: null,
  };
  saveWrap(
    wrapOf({
      meetingId: MEETING,
      title: 'Spring campaign budget',
      platform: 'google_meet',
      startedAt: ago(3 * HOUR_MS),
      durationSec: 34 * 60,
      participants: people,
      segments: lines,
      highlights: [
        { segmentId: 's22000', charStart: 0, charEnd: 51, type: 'key' },
        { segmentId: 's46000', charStart: 0, charEnd: 53, type: 'task', taskId: 't1' },
      ],
      tasks: [
        {
          ...task,
          id: 't1',
          title: 'Book the studio for the second film',
          ownerPersonId: 'self',
          ownerName: 'You',
          mine: true,
          due: ago(-3 * DAY_MS).slice(0, 10),
          duePhrase: 'this week',
          destination: 'calendar',
          sourceSegmentId: 's46000',
        },
        {
          ...task,
          id: 't2',
          title: 'Send the new budget split',
          ownerPersonId: 'lina',
          ownerName: 'Lina Haddad',
          duePhrase: 'by Thursday',
          sourceSegmentId: 's36000',
          risk: 'team',
        },
      ],
      decisions: [
        {
          id: 'd1',
          text: 'Ten thousand moves from print to video.',
          by: 'Omar Saleh',
          segmentId: 's22000',
        },
      ],
      openQuestions: [
        { id: 'o1', text: 'Who tells the printers?', askedBy: 'Omar Saleh', segmentId: 's57000' },
      ],
      questions: [{ id: 'q1', text: 'Is "the agency" Studio Noor?', answer: null, affectsTaskIds: ['t2'] }],
      recap: {
        subject: 'Spring campaign budget: what we agreed',
        body: 'Hello both,\n\nWe move ten thousand from print to video. Lina sends the new split by Thursday, and I book the studio.',
        to: ['lina@example.com'],
      },
      summary: {
        template: 'general',
        language: 'en',
        createdAt: ago(2 * HOUR_MS),
        markdown:
          'The spring campaign is ahead of its plan with **40% of the budget** spent. Ten thousand moves from print to video.\n\n### Next\n\n- Lina sends the new split by Thursday\n- The studio is booked for a second film',
      },
    }),
  );
  saveWrap(
    wrapOf({
      meetingId: 'mtg_weekly',
      title: 'متابعة الأسبوع',
      platform: 'zoom',
      startedAt: ago(6 * DAY_MS),
      durationSec: 22 * 60,
      participants: people.slice(0, 2),
      segments: [lineAt(1000, 8000, 'صباح الخير، نبدأ بموعد الإطلاق؟', lina)],
    }),
  );
}

async function seedAsk(): Promise<void> {
  const turn = (id: string, text: string) => ({ id, text, citations: [], at: ago(HOUR_MS) });
  const asked = (id: string, text: string) => ({ ...turn(id, text), role: 'user' as const });
  const moment = (seconds: number, quote: string) => ({
    key: `${MEETING}@00:${seconds}`,
    kind: 'segment' as const,
    meetingId: MEETING,
    noteId: null,
    atMs: seconds * 1000,
    quote,
    label: 'Spring campaign budget',
  });
  const money = moment(22, 'Then let us move ten thousand from print to video.');
  const split = moment(36, 'I will send you the new split by Thursday');
  const printers = moment(57, 'Who tells the printers? They wait for our order.');
  const work = { ms: 4200, steps: [] };
  const chat = await askChats().append(null, asked('a1', QUESTION), {
    ...turn(
      'a2',
      `You move **ten thousand from print to video**, because the film does better than the posters [${money.key}].\n\n- Lina sends the new split by Thursday [${split.key}]\n- You book the studio for the second film`,
    ),
    role: 'assistant',
    citations: [money, split],
    work,
  });
  await askChats().append(chat.id, asked('a3', 'And what is still open?'), {
    ...turn('a4', `Nobody has told the printers yet, and they wait for your order [${printers.key}].`),
    role: 'assistant',
    citations: [printers],
    work,
  });
  await askChats().append(null, asked('b1', 'ما المهام التي وعدت بها هذا الأسبوع؟'), {
    ...turn('b2', 'وعدت بحجز الاستوديو، وبإرسال الأرقام الأسبوعية إلى سارة.'),
    role: 'assistant',
  });
}

/** The model's words, and then the program's own. */
const NO_TABLE = joined(
  ['The restaurant has no free table on Thursday.', said('Nothing was changed.')],
  '\n\n',
);

function seedWork(): void {
  const { usage } = emptyAgentView();
  const run = { taskId: null, ok: true, steps: [], usage, outcome: 'done', ms: 94_000 };
  const runs: [task: string, result: string, hoursAgo: number, more?: object][] = [
    [
      'Chase the three unpaid invoices from March',
      'I drafted a reminder for each:\n\n- Nile Print — $1,240\n- Delta Foods — $860\n- Studio Noor — $410',
      1,
    ],
    [
      'Find three venues for the offsite',
      'I found two that are free on the 14th. The third did not answer.',
      5,
      { outcome: 'partly', outcomeLabel: 'Partly done' },
    ],
    ['رتّب مجلد التنزيلات', 'نقلت **42 ملفًا** إلى ستة مجلدات.', 26],
    [
      'Book a table for Thursday',
      fillPlaceholders(NO_TABLE),
      50,
      { ok: false, outcome: 'failed', closing: NO_TABLE },
    ],
  ];
  for (const [index, [task, result, hours, more]] of runs.toReversed().entries()) {
    recordRun({ ...run, id: `month-${index}`, task, result, startedAt: ago(hours * HOUR_MS), ...more });
  }
  recordRun({
    ...run,
    id: 'month-briefing',
    taskId: 'morning',
    task: 'Read my calendar and the unread mail, and tell me what matters today.',
    result: 'Two meetings today, and Sara waits for the numbers.',
    startedAt: ago(5 * HOUR_MS),
  });
  const routine = { unattended: false, enabled: true, createdAt: ago(20 * DAY_MS) };
  saveTask({
    ...routine,
    id: 'morning',
    name: 'Morning briefing',
    instruction: 'Read my calendar and the unread mail, and tell me what matters today.',
    schedule: { kind: 'weekly', time: '08:30', days: [0, 1, 2, 3, 4] },
    nextRunAt: at(1, 8) + 30 * MINUTE_MS,
    lastRunAt: ago(5 * HOUR_MS),
    lastOk: true,
    lastResult: 'Two meetings today, and Sara waits for the numbers.',
  });
  saveTask({
    ...routine,
    id: 'prices',
    name: 'متابعة أسعار المنافسين',
    instruction: 'افتح مواقع المنافسين الثلاثة واكتب الأسعار في الجدول.',
    schedule: { kind: 'daily', time: '18:00' },
    enabled: false,
  });
}

function seedJobs(): void {
  const jobs = jobFolders(dataPath('jobs'));
  const milestone = (id: string, title: string, fields = {}) => ({ ...newMilestone(id, title), ...fields });
  const head = {
    criteria: [],
    budget: DEFAULT_BUDGET,
    allowance: DEFAULT_BUDGET,
    pausedFor: null,
    resumes: 0,
    checkpointAt: now() - HOUR_MS,
    bounds: {},
  };
  jobs.save({
    job: {
      ...head,
      id: '0d8c5f0e-1111-4111-8111-000000000001',
      sentence: 'Compare the five suppliers and write me a recommendation',
      createdAt: now() - 3 * HOUR_MS,
      updatedAt: now() - 10 * MINUTE_MS,
      status: 'needs-you',
      statusLine: 'Which matters more: the price or the delivery time?',
      milestones: [
        milestone('m1', 'Collect the price lists', { status: 'proved', attempts: 1 }),
        milestone('m2', 'Compare them in a table', { status: 'needs-you', attempts: 1 }),
        milestone('m3', 'Write the recommendation', { dependsOn: ['m2'] }),
      ],
      spent: { workingMs: 22 * MINUTE_MS, costUsd: 0.34, externalActions: 0 },
    },
    log: [],
    facts: [],
    questions: [
      {
        id: 'q1',
        milestoneId: 'm2',
        kind: 'question',
        text: 'Which matters more: the price or the delivery time?',
        detail: '',
        askedAt: now() - 10 * MINUTE_MS,
        answer: null,
        answeredAt: null,
        key: '',
      },
    ],
  });
  jobs.save({
    job: {
      ...head,
      id: '0d8c5f0e-1111-4111-8111-000000000002',
      sentence: 'Sort the photos of the last two years by place',
      createdAt: now() - 30 * HOUR_MS,
      updatedAt: now() - 26 * HOUR_MS,
      status: 'proved',
      statusLine: '1,204 photos in 31 folders.',
      milestones: [milestone('m1', 'Sort the photos', { status: 'proved', attempts: 1 })],
      spent: { workingMs: 71 * MINUTE_MS, costUsd: 0.8, externalActions: 0 },
    },
    log: [],
    facts: [],
    questions: [],
  });
}

function seedWords(): void {
  const words = lexiconOf(
    [
      'Dorvane',
      'Lina Haddad',
      'Studio Noor',
      'لوجستيات الدلتا',
      { canonical: 'Kubernetes', ...MINED, hits: 6 },
    ],
    { 'cooper netties': 'Kubernetes' },
  );
  writeLexicon({ ...words, profile: { ...words.profile, fullName: 'Nora Adel' } });
  const createdAt = ago(12 * DAY_MS);
  const snippet = (id: string, triggerPhrase: string, expansionText: string) => ({
    id,
    triggerPhrase,
    expansionText,
    createdAt,
  });
  writeData({
    ...readData(),
    snippets: [
      snippet('s1', 'my address', '14 Harbour Street\nSecond floor'),
      snippet('s2', 'meeting link', 'https://meet.example.com/nora'),
      snippet('s3', 'توقيع رسمي', 'مع خالص التحية،\nنورا'),
    ],
  });
  addVoiceShortcut({
    phrases: ['start my day'],
    steps: [
      { kind: 'url', target: 'https://calendar.google.com' },
      { kind: 'launch', target: 'Slack' },
    ],
    enabled: true,
  });
  addRoutine({
    phrases: ['send the numbers', 'ابعت الأرقام'],
    instruction: 'Put the numbers of this week into the sheet and send it to Sara.',
    apps: ['Google Sheets', 'Gmail'],
    askFirst: true,
    schedule: null,
    enabled: true,
  });
}

async function seedRecords(home: string): Promise<void> {
  for (const fact of [
    'I run the marketing of a small design shop.',
    'I prefer short emails without greetings.',
    'أكتب إلى فريقي بالعربية، وإلى العملاء بالإنجليزية.',
  ]) {
    addFact(fact);
  }
  const entry = { fieldPermissions: [], requiresUserAuth: true };
  createCredential({
    ...entry,
    type: 'account',
    label: 'Studio bank',
    origin: 'https://bank.example.com',
    fields: { username: 'nora@example.com', password: 'sample' },
  });
  createCredential({
    ...entry,
    type: 'payment',
    label: 'Work card',
    origin: '',
    fields: { card_number: '4242424242424242', card_expiry: '09/31', card_cvc: '123' },
  });
  await userSkills.add({
    title: 'Monthly invoice run',
    when: 'When I ask for the invoices of a month',
    body: '1. Open the hours sheet.\n2. Make one invoice for each client.\n3. Save them as PDF.',
  });
  addConclusion({
    problem: 'The button "Export" of the hours sheet stays grey',
    fix: 'Save the sheet first: "Export" works only once there is nothing unsaved.',
    query: '',
    origin: 'run',
    runId: 'run_invoices',
  });
  const folder = await createFolder({ name: 'Studio Noor', kind: 'client', note: 'The film agency' });
  await addText(folder.id, {
    title: 'Terms of the contract',
    text: '# Terms\n\nTwo films a year. Each is paid in two parts.',
  });
  await createFolder({ name: 'انتقال المكتب', kind: 'project', note: '' });

  const documents = join(home, 'Documents');
  mkdirSync(documents, { recursive: true });
  const book = join(documents, 'The Harbour at Night.txt');
  writeFileSync(book, 'The lamps were lit one after another, and the harbour grew quiet. '.repeat(400));
  await openBook(book, 'txt', 14);
  flushLibrary();
  rememberSong(
    { title: 'Harbour Lights', artist: 'The Lanterns', source: 'shazam', confidence: 1 },
    now() - 2 * HOUR_MS,
  );
}

/** Beside `seedLongUse`, which has the dictations. */
export async function seedMonth(home: string): Promise<void> {
  seedNotes();
  seedMeetings();
  await seedAsk();
  seedWork();
  seedJobs();
  seedWords();
  await seedRecords(home);
}
