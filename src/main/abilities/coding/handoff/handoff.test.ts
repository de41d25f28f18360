// What shows that a coding agent got its job, and what the answers of a run may say about it.
import fs from 'node:fs';
import path from 'node:path';
import { describe, expect, it, test } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { claudeHome, sessionDir } from './claude-files.ts';
import { handoffClaim, unprovedHandoffClaim } from './claims.ts';
import { insideAny, openFolders, openFoldersLine, openIdeWindows } from './editor-windows.ts';
import { endingOf } from './ending.ts';
import { handoffsFor, noteHandoff } from './ledger.ts';
import { proveHandoff } from './proof.ts';
import { snapshotSessions } from './sessions.ts';
import { codingView, noteCodingSession, readCodingStatus, withCodingStatus } from './waiting.ts';

const host = useFakeHost({ os: 'linux' });

const line = (value: object) => `${JSON.stringify(value)}\n`;
const said = (content: unknown) => line({ type: 'user', message: { content } });

describe('the proof', () => {
  it('is the transcript that has gained the brief, with the files that it wrote', async () => {
    const cwd = path.join(host().app.paths.documents, "My app's code");
    const folder = sessionDir(cwd, claudeHome({}));
    expect(folder).toMatch(/\.claude[\\/]projects[\\/][A-Za-z\d-]+-My-app-s-code$/);
    fs.mkdirSync(folder, { recursive: true });
    fs.mkdirSync(cwd);
    fs.writeFileSync(path.join(folder, 'old.jsonl'), said('Fix the login'));
    const before = await snapshotSessions(folder);
    const [fresh, stale] = ['new.ts', 'stale.ts'].map((name) => path.join(cwd, name)) as [string, string];
    fs.writeFileSync(fresh, '');
    fs.writeFileSync(stale, '');
    fs.utimesSync(stale, 1, 1);
    const facts = {
      kind: 'claude',
      label: 'Claude Code',
      cwd,
      before,
      startedAt: Date.now(),
      answered: false,
    };
    const prompt = '\uFEFFFix   the LOGIN\nand more';

    expect(await proveHandoff({ ...facts, prompt })).toMatchObject({
      received: false,
      line: expect.stringContaining('NOT PROVED'),
    });
    const tool = (name: string, file: string) => ({ type: 'tool_use', name, input: { file_path: file } });
    const wrote = { message: { content: [tool('Write', fresh), tool('Edit', stale), tool('Read', '/x')] } };
    const content = [{ type: 'text', text: 'fix the login and more' }];
    fs.appendFileSync(path.join(folder, 'old.jsonl'), `not json\n${said(content)}${line(wrote)}`);
    const proved = await proveHandoff({ ...facts, prompt });
    expect(proved).toMatchObject({
      received: true,
      how: 'session transcript old holds the prompt',
      changed: [fresh],
    });
    expect(proved.line).toContain('(continued session, transcript +1 KB)');
    expect(await proveHandoff({ ...facts, prompt: 'another job' })).toMatchObject({ received: false });
  });

  it('tells of a project that is open in an editor elsewhere', async () => {
    const ide = path.join(host().app.paths.home, '.claude/ide');
    fs.mkdirSync(ide, { recursive: true });
    const lock = (name: string, value: object) =>
      fs.writeFileSync(path.join(ide, name), JSON.stringify(value));
    lock('1.lock', { pid: process.pid, workspaceFolders: ['/work/a/', '/work/a', '/work/b'] });
    lock('2.lock', { pid: 2 ** 22 + 1, workspaceFolders: ['/gone'] });
    lock('3.lock', { pid: 'x' });
    const windows = await openIdeWindows();
    expect(openFolders(windows)).toEqual(['/work/a/', '/work/b']);
    expect(openFoldersLine(windows)).toMatch(/^Open in VS Code right now: \/work\/a\/; \/work\/b\. /);
    expect(insideAny('C:\\Work\\App\\src', ['c:/work/app/'], 'win32')).toBe(true);
    expect(insideAny('/work/application', ['/work/app', ''], 'linux')).toBe(false);
    const facts = {
      kind: 'codex',
      label: 'Codex',
      prompt: 'x',
      before: new Map(),
      startedAt: 0,
      answered: true,
    };
    expect((await proveHandoff({ ...facts, cwd: '/work/c' })).line).toContain('NOTE: VS Code has /work/a/');
    expect((await proveHandoff({ ...facts, cwd: '/work/b/src' })).line).not.toContain('NOTE');
  });
});

test.each([
  ['Done. Claude Code is now working on it. Bye.', 'Claude Code is now working on it.'],
  ["Codex's on it", "Codex's on it"],
  ['I handed the job to the coding agent!', 'I handed the job to the coding agent!'],
  ['Claude Code could not start.', ''],
  ['Should I ask Claude Code to fix it?', ''],
])('in "%s", the claim is "%s"', (answer, claim) => {
  expect(handoffClaim(answer)).toBe(claim);
});

it('sends back a claim only while nothing in the run proves a hand-off', () => {
  const handoff = {
    agent: 'Codex',
    cwd: '/a',
    received: false,
    how: 'the agent did not answer',
    changed: [],
  };
  for (let time = 0; time < 9; time++) noteHandoff('run', handoff);
  expect(handoffsFor('run')).toHaveLength(8);
  const claim = 'Codex is working on it.';
  expect(unprovedHandoffClaim(claim, handoffsFor('run'), ['code.start'])).toContain(
    'Codex in /a: not proved (the agent did not answer)',
  );
  expect(unprovedHandoffClaim('I made the mouse cursor larger.', [], ['shell.run'])).toBeNull();
  // The answer to the start asks for these words.
  const started = [{ ...handoff, started: true }];
  expect(unprovedHandoffClaim('Codex has been started on the page.', started, ['code.start'])).toBeNull();
  expect(unprovedHandoffClaim(claim, started, ['code.start'])).toContain('say that it was started');
  noteHandoff('run', { ...handoff, received: true });
  expect(unprovedHandoffClaim(claim, handoffsFor('run'), ['code.start'])).toBeNull();
});

test.each([
  ['All done.\n\nDone. Should I also add tests?', 'Should I also add tests?'],
  ["The page is there.\n\nLet me know if you'd like any changes!", ''],
  ['Finished:\n```\nis this right?\n```', ''],
  ['Is it? Yes.\n\nIt works.\n\nAll tests pass.', ''],
  ['- **Which one?**', 'Which one?**'],
])('without a model, the question on which "%s" ends is "%s"', async (output, question) => {
  expect((await endingOf(output)).question).toBe(question);
});

it('keeps the question of a run for the person, for half a day', async () => {
  const asked = { ok: true, text: 'Shall I?' };
  expect(await withCodingStatus(asked, 'claude', '/a', undefined)).toBe(asked);
  expect((await withCodingStatus(asked, 'claude', '/a', 'run')).text).toContain(
    'Claude Code is WAITING FOR THE USER',
  );
  expect(codingView('run')).toEqual({ agent: 'Claude Code', question: 'Shall I?', canReply: true });
  expect(codingView('run', Date.now() + 12 * 3_600_000 + 1000)).toBeNull();
  expect(codingView('other')).toBeNull();
  noteCodingSession({ kind: 'grok', label: 'Grok CLI', cwd: '/a', runId: 'run', status: 'done' });
  expect(codingView('run')).toBeNull();

  const limited = { ok: false, output: 'You hit your usage limit. Should I wait?', code: 1 };
  expect((await readCodingStatus(limited)).status).toBe('rate-limited');
  expect((await readCodingStatus({ ...limited, output: 'Shall I?', code: null })).status).toBe('failed');
});
