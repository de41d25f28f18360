import { symlinkSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { beforeEach, expect, test, vi } from 'vitest';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { inHome, putFile } from '../../../../test/support/agent/files.ts';
import { testTool, withTools } from '../../../../test/support/agent/tools.ts';
import type { ToolCall } from '../../../shared/agent/action.ts';
import type { ApprovalLevel } from '../../../shared/agent/safety/approval-levels.ts';
import { DEFAULT_REAL_WORLD } from '../../../shared/agent/safety/real-world-settings.ts';
import { said } from '../../../shared/language/said.ts';
import { shellTools } from '../tools/core/shell-tools.ts';
import { risky } from '../tools/guards.ts';
import { classifyAction } from './action-class.ts';
import { askModeAllows } from './ask-mode.ts';
import { isExecutable } from './executables.ts';
import { type ApprovalPolicy, decideFileChange, decideTurn, type TurnFacts } from './turn-approval.ts';
import { hasWayBack } from './way-back.ts';

const host = useFakeHost({ os: 'linux' });

beforeEach(() =>
  withTools(
    ...shellTools,
    testTool('files.open', { asks: ({ path }) => isExecutable(String(path)) }),
    testTool('app.open', { actionClass: 'write' }),
    testTool('files.delete', { actionClass: 'write', asks: true }),
    testTool('page.click', { actionClass: 'write', sends: 'presses' }),
    testTool('settings.change', {
      asks: true,
      loosens: () => 'let Dorvane ask you only before payments and deletes',
    }),
    testTool('mail.send', { actionClass: 'outward', asks: true, app: 'google' }),
    testTool('telegram.me', { actionClass: 'outward', asks: () => false, app: 'telegram' }),
    testTool('notes.reminders', { actionClass: 'write', changesOwn: () => true, asks: true }),
    testTool('signin.fill', { actionClass: 'write', signsIn: true }),
    testTool('page.type', { actionClass: 'write', sends: 'types', pressed: async () => null }),
  ),
);

const LEVELS: ApprovalLevel[] = ['every', 'sends', 'money', 'all'];
const step = (tool: string, args = {}): ToolCall => ({ tool, args });

function decide(call: ToolCall, title: string | null, facts: Partial<TurnFacts>) {
  return decideTurn(
    { steps: [call], confirm: title ? { title, detail: '' } : null },
    {
      level: 'sends',
      mode: 'agent',
      risky,
      mayDelete: ({ args }) => args.path === 'scratch.txt',
      realWorld: () => ({
        page: null,
        settings: DEFAULT_REAL_WORLD,
        spent: { task: 40, month: 40 },
      }),
      ...facts,
    },
  );
}

const pay = step('page.click', { text: 'Pay' });

test.each([
  // The step, the model's own confirmation, its class, and the decision at every / sends / money / all.
  [step('shell.run', { command: 'ls' }), null, 'read', 'run run run run'],
  [step('app.open', { name: 'Notepad' }), null, 'write', 'ask run run run'],
  [step('settings.change'), null, 'write', 'ask ask ask ask'],
  [step('shell.run', { command: 'touch a', cwd: '~/.config' }), null, 'write', 'ask ask run run'],
  [step('files.delete', { path: 'a.txt' }), null, 'write', 'ask ask ask run'],
  // What Enter would press is in "label".
  [step('page.type', { text: 'tea', label: 'Search', acts: null }), null, 'write', 'ask run run run'],
  [step('page.type', { text: 'acme', label: 'Delete project' }), null, 'write', 'ask ask ask run'],
  [step('page.type', { text: 'acme', label: 'Pay now' }), null, 'outward', 'ask ask ask ask'],
  [step('page.click', { text: 'حذف الحساب' }), null, 'write', 'ask ask ask run'],
  [step('page.click', { ref: 3, label: 'الدفع الآن' }), null, 'write', 'ask ask ask ask'],
  // In another language, by an amount, or by the form alone.
  [step('page.click', { text: 'Buy now' }), null, 'outward', 'ask ask ask ask'],
  [step('page.click', { text: 'Envoyer 500 €' }), null, 'write', 'ask ask ask ask'],
  [step('page.click', { text: 'تأكيد ٥٠ جنيه' }), null, 'write', 'ask ask ask ask'],
  [step('page.type', { text: '4242', label: 'Next', pays: true }), null, 'write', 'ask ask ask ask'],
  [step('page.type', { label: 'Allow', grants: 'id.test' }), null, 'write', 'ask ask ask ask'],
  [step('files.delete', { path: 'scratch.txt' }), null, 'write', 'ask ask run run'],
  [step('page.click', { text: 'Next' }), null, 'write', 'ask run run run'],
  // What nobody has read may delete something.
  [step('page.click', { text: 'Go ahead' }), null, 'write', 'ask ask ask run'],
  [step('page.click', { text: 'Send' }), null, 'outward', 'ask ask run run'],
  [step('signin.fill'), 'Sign in to the library?', 'write', 'ask run run run'],
  // It goes to nobody else.
  [step('telegram.me'), 'Send it to you?', 'outward', 'ask run run run'],
  [step('mcp.mail.send_email'), null, 'outward', 'ask ask run run'],
  [step('mcp.shop.subscribe_plan'), null, 'outward', 'ask ask ask ask'],
  [step('no.such'), null, 'unknown', 'ask run run run'],
  [pay, null, 'outward', 'ask ask ask ask'],
  [pay, 'Buy the tickets for $10', 'outward', 'ask ask ask ask'],
  [pay, 'Buy the tickets for $12.00', 'outward', 'refuse refuse refuse refuse'],
])('%j, confirming %s', (call, title, actionClass, decisions) => {
  expect(classifyAction(call)).toBe(actionClass);
  expect(LEVELS.map((level) => decide(call, title, { level }).kind).join(' ')).toBe(decisions);
});

test('a payment carries its amount to the card, and is not made over the cap', () => {
  expect(decide(pay, 'Pay $9.50', {})).toMatchObject({ gate: { kind: 'payment', amount: 9.5 } });
  expect(decide(pay, 'Pay $12', { level: 'all' })).toEqual({
    kind: 'refuse',
    observation:
      'OBSERVATION: Not done. That is $12.00, over the spend cap. Spend left: $10.00 for this task (cap $50), $160.00 this month (cap $200). Do not pay it; tell the person and ask them to raise the cap if they want it.',
  });
});

test('a mail about a purchase pays nothing, and a booking is asked about like a message', () => {
  const mail = step('mail.send', { text: 'Please buy it, call the shop, or hire somebody' });
  for (const title of ['Tell Ruben to buy it', 'Tell Ruben to call the shop', 'Tell Ruben that we hire him'])
    expect(decide(mail, title, {})).toEqual({
      kind: 'ask',
      why: expect.any(String),
      subject: expect.anything(),
    });

  // Nor does a reminder: what it says is for the person to do.
  const reminder = step('notes.reminders', { action: 'cancel', what: 'call the doctor' });
  for (const title of [null, 'Cancel the reminder "call the doctor"?', 'Forget "hire a plumber"?'])
    expect(decide(reminder, title, {}).kind).toBe('ask');

  const book = (acts: string) => step('page.type', { text: 'Nora', label: 'احجز', acts });
  const decisions = (acts: string) => LEVELS.map((level) => decide(book(acts), null, { level }).kind);
  expect(decisions('other')).toEqual(
    LEVELS.map((level) => decide(step('page.click', { text: 'Send' }), null, { level }).kind),
  );
  expect(decisions('pays')).toEqual(LEVELS.map(() => 'ask'));
});

test('an approval given without a card is recorded', () => {
  const remove = step('files.delete', { path: 'a.txt' });
  expect(decide(remove, 'Tidy', { level: 'money', mayDelete: () => true })).toEqual({
    kind: 'run',
    record: said('approved without asking: {title}', { title: 'Tidy' }),
  });
});

test('file changes follow the level, but a delete always asks', () => {
  const path = putFile('a.txt');
  const asks = (text: string) => ({ text, values: { name: 'a.txt' } });
  const decideFor = (action: 'write' | 'delete', policy: Partial<ApprovalPolicy>, wrote = false) =>
    decideFileChange({ action, path }, { level: 'all', mode: 'agent', ...policy }, () => wrote);
  expect(decideFor('write', {})).toBe(true);
  expect(decideFor('write', { mode: 'ask' })).toBe(false);
  expect(decideFor('write', { level: 'sends' })).toEqual({
    title: asks('Save {name}?'),
    confirmLabel: 'Save',
  });
  expect(decideFor('write', { level: 'sends' }, true)).toBe(true);
  expect(decideFor('write', { level: 'every' }, true)).toMatchObject({ title: asks('Save {name}?') });
  expect(decideFor('delete', {})).toMatchObject({ title: asks('Move to {bin} {name}?') });
});

test('a new document and a move have a way back, but no program, and nothing that programs read by themselves', () => {
  const mine = putFile('Documents/mine.txt');
  putFile('Documents/example.json', '{ "username": "admin", "password": "change me" }');
  const write = (name: string) => hasWayBack({ action: 'write', path: inHome(name) });
  const move = (name: string, to: string) =>
    hasWayBack({ action: 'move', path: inHome(name), to: inHome(to) });
  symlinkSync(inHome('.config'), inHome('Documents/shelf'));
  vi.stubEnv('TMPDIR', inHome('AppData/Local/Temp'));
  expect([
    write('AppData/Local/Temp/report.html'),
    write('Documents/new.txt'),
    write('new.txt'),
    move('Documents/mine.txt', 'Trip/mine.txt'),
    move('setup.exe', 'Downloads/Programs/setup.exe'),
    move('Documents/passwords.txt', 'Trip/passwords.txt'),
    // What stands there still tells.
    move('Documents/example.json', 'Documents/config.json'),
  ]).toEqual([true, true, true, true, true, true, true]);
  expect([
    hasWayBack({ action: 'write', path: mine }),
    hasWayBack({ action: 'delete', path: mine }),
    hasWayBack({ action: 'write', path: '/var/spool/new.txt' }),
    ...[
      'Documents/run.bat',
      '.profile',
      '.config/autostart/a.txt',
      'AppData/a.txt',
      'Documents/shelf/a.txt',
    ].map(write),
    move('Documents/mine.txt', 'Documents/mine.bat'),
    move('Documents/mine.txt', '.profile'),
    move('Documents/passwords.txt', 'Documents/mine.md'),
  ]).toEqual(Array.from({ length: 11 }, () => false));
});

test('Ask mode lets only reads through, and opening a program is not one', () => {
  const allows = (tool: string, args = {}, observation = false) =>
    askModeAllows(tool, args, { observation, connectorRead: false });
  expect([allows('shell.run', { command: 'ls' }), allows('shell.run', { command: 'rm a' })]).toEqual([
    true,
    false,
  ]);
  expect([allows('no.such'), allows('no.such', {}, true), allows('app.open', {}, true)]).toEqual([
    false,
    true,
    false,
  ]);

  const programs = [
    'C:\\Tools\\setup.EXE',
    '"~/run.bat"',
    'a.pdf.lnk',
    'a.exe. ',
    'a.exe::$DATA',
    'a.desktop',
    'a.library-ms',
  ];
  if (process.platform !== 'win32') {
    writeFileSync(join(host().app.paths.home, 'tool'), '', { mode: 0o755 });
    programs.push('~/tool');
  }
  const opened = ['~/report.pdf', 'downloads', ...programs].filter((path) => allows('files.open', { path }));
  expect(opened).toEqual(['~/report.pdf', 'downloads']);
});
