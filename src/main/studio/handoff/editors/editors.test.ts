// Finding the editors and handing an edit to them, as on Windows, with stand-ins for their programs.
import { existsSync, mkdirSync, readFileSync, utimesSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { beforeEach, expect, test, vi } from 'vitest';
import { toolContext, withTools } from '../../../../../test/support/agent/tools.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { speedUpClock } from '../../../../../test/support/fast-clock.ts';
import { powerShellFaults } from '../../../../../test/support/processes/powershell-syntax.ts';
import {
  skipWithoutShellScripts,
  standInProgram,
} from '../../../../../test/support/processes/stand-in-program.ts';
import { shippedSkills } from '../../../../../test/support/prompts.ts';
import { editToHandOff } from '../../../../../test/support/video/edit-to-hand-off.ts';
import { cleanScopes } from '../../../../shared/agent/safety/scopes.ts';
import { type UnknownRecord } from '../../../../shared/basics/records.ts';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import { findTool } from '../../../agent/tools/registry.ts';
import type { ToolContext } from '../../../agent/tools/tool.ts';
import { loadWords } from '../../footage/store/edl-store.ts';
import type { Editor } from '../../video-projects/routing/editors.ts';
import { exportInterchange } from '../package/export-interchange.ts';
import { interchangeToolSpecs } from '../tools.ts';
import { appKeyOf } from './app-keys.ts';
import { capcutDraftFormat, detectApps, resolveScriptsDir } from './detect.ts';
import { INVENTORY_SCRIPT } from './inventory.ts';
import { runAfterEffects } from './run-after-effects.ts';
import { runCapCut, runExpress, runPremiere } from './run-by-hand.ts';
import { runResolve } from './run-resolve.ts';

const host = useFakeHost({ os: 'win32' });
const videos = () => host().app.paths.videos;
const inPrograms = (...parts: string[]) => path.join(host().app.paths.home, 'Programs', ...parts);
const inLocal = (...parts: string[]) => path.join(host().app.paths.home, 'AppData', 'Local', ...parts);

const RESOLVE = ['Blackmagic Design', 'DaVinci Resolve'];
const LUA_STAND_IN = path.resolve('test/support/video/stand-in-resolve.lua');

/** A program that runs a shell script. */
function program(file: string, script = ''): string {
  if (script) skipWithoutShellScripts();
  mkdirSync(path.dirname(file), { recursive: true });
  writeFileSync(file, `#!/bin/sh\n${script}\n`, { mode: 0o755 });
  return file;
}

/** What Windows' inventory prints. */
function inventory(answer: unknown): () => string[][] {
  const file = path.join(host().app.paths.temp, 'inventory.json');
  writeFileSync(file, typeof answer === 'string' ? answer : JSON.stringify(answer));
  return standInProgram('powershell.exe', `cat '${file}'`);
}

beforeEach(() => {
  vi.stubEnv('ProgramFiles', inPrograms());
  for (const name of ['ProgramW6432', 'LOCALAPPDATA', 'APPDATA']) vi.stubEnv(name, '');
});

test('editors are found by their program files, and Windows tells the rest', async () => {
  expect(await powerShellFaults(INVENTORY_SCRIPT)).toEqual([]);
  const custom = path.join(host().app.paths.home, 'Resolve');
  program(path.join(custom, 'Resolve.exe'));
  program(path.join(custom, 'fuscript.exe'));
  program(inLocal('CapCut', 'Apps', '2.9.0', 'CapCut.exe'));
  program(inLocal('CapCut', 'Apps', '10.1.0', 'CapCut.exe'));
  mkdirSync(inLocal('CapCut', 'Apps', 'beta'));
  for (const year of [2024, 2025]) {
    program(inPrograms('Adobe', `Adobe After Effects ${year}`, 'Support Files', 'AfterFX.exe'));
    program(inPrograms('Adobe', `Adobe Premiere Pro ${year}`, 'Adobe Premiere Pro.exe'));
  }
  // PowerShell writes a list of one as its only item.
  const entry = { DisplayName: 'DaVinci Resolve Studio', DisplayVersion: '19.1', InstallLocation: custom };
  inventory({ apps: entry, procs: 'AfterFX' });
  expect(await detectApps()).toEqual({
    davinci: {
      app: 'davinci',
      installed: true,
      name: 'DaVinci Resolve Studio',
      version: '19.1',
      exe: path.join(custom, 'Resolve.exe'),
      running: false,
      edition: 'studio',
      fuscript: path.join(custom, 'fuscript.exe'),
    },
    capcut: expect.objectContaining({ installed: true, version: '10.1.0', drafts: null }),
    premiere: expect.objectContaining({
      exe: inPrograms('Adobe', 'Adobe Premiere Pro 2025', 'Adobe Premiere Pro.exe'),
      running: false,
    }),
    aftereffects: expect.objectContaining({
      exe: inPrograms('Adobe', 'Adobe After Effects 2025', 'Support Files', 'AfterFX.exe'),
      running: true,
    }),
    express: expect.objectContaining({ installed: true, exe: null }),
  });

  const unread = { edition: 'free', installed: false, running: false };
  inventory('{ "apps": [');
  expect(await detectApps()).toMatchObject({
    davinci: unread,
    aftereffects: { installed: true, running: false },
  });
  const asked = standInProgram('powershell.exe', 'sleep 60');
  const before = asked().length;
  speedUpClock();
  expect(await detectApps()).toMatchObject({ davinci: unread, capcut: { installed: true } });
  expect(asked()).toHaveLength(before + 1);
  host().app.os = 'linux';
  await detectApps();
  expect(asked()).toHaveLength(before + 1);
});

test('the form of CapCut’s newest project is told by its beginning', async () => {
  const drafts = inLocal('drafts');
  const draft = (name: string, file: string, text: string, age: number) => {
    const folder = path.join(drafts, name);
    mkdirSync(folder, { recursive: true });
    writeFileSync(path.join(folder, file), text);
    utimesSync(folder, 1000 - age, 1000 - age);
  };
  expect([await capcutDraftFormat(null), await capcutDraftFormat(drafts)]).toEqual(['none', 'none']);
  draft('old', 'draft_content.json', '  {"id":1}', 50);
  draft('.hidden', 'draft_content.json', 'x', 1);
  expect(await capcutDraftFormat(drafts)).toBe('plain');
  draft('new', 'draft_info.json', 'AAbb==', 10);
  expect(await capcutDraftFormat(drafts)).toBe('encrypted');
});

async function packageFor(app: Editor, more: UnknownRecord = {}) {
  const edl = await editToHandOff(videos());
  return exportInterchange(edl, path.join(videos(), 'package'), { app, words: loadWords(edl), ...more });
}

/** A Resolve that answers scripts from its third try on, or as the file of faults says. */
async function studio(running: boolean) {
  const faults = path.join(host().app.paths.temp, 'faults');
  const tries = path.join(host().app.paths.temp, 'tries');
  program(inPrograms(...RESOLVE, 'Resolve.exe'), `touch '${tries}.opened'`);
  program(
    inPrograms(...RESOLVE, 'fuscript.exe'),
    `echo try >> '${tries}'
[ "$(wc -l < '${tries}')" -ge 3 ] || set -- "$1" "$2" "$3" closed
exec luajit '${LUA_STAND_IN}' "$3" $4 $(cat '${faults}')`,
  );
  writeFileSync(faults, '');
  writeFileSync(tries, '');
  inventory({
    apps: [{ DisplayName: 'DaVinci Resolve Studio', DisplayVersion: '19.1' }],
    procs: running ? ['Resolve'] : [],
  });
  const { davinci } = await detectApps();
  return {
    davinci,
    break: (fault: string) => writeFileSync(faults, fault),
    tries: () => readFileSync(tries, 'utf8').split('\n').length - 1,
    isOpened: () => existsSync(`${tries}.opened`),
  };
}

test('Resolve Studio is opened and asked again until it builds the edit', async () => {
  const pack = await packageFor('davinci');
  const resolve = await studio(false);
  speedUpClock();
  const progress = vi.fn();
  const { status, text } = await runResolve(pack, resolve.davinci, { progress });
  expect([status, resolve.tries()]).toEqual(['built', 3]);
  await vi.waitUntil(resolve.isOpened);
  expect(progress.mock.calls.flat().map((shown) => fillPlaceholders(shown))).toEqual([
    'Opening DaVinci Resolve',
    'Building the timeline in DaVinci Resolve',
  ]);
  expect(text).toMatch(
    /^DaVinci Resolve Studio 19\.1\.3 built project "Dorvane - .*\(via .*\.fcpxml\)\.\nok connect: /,
  );
  expect(text).toMatch(/\nNEXT: screen\.capture Resolve to show the user the timeline\.$/);
  expect(readFileSync(path.join(resolveScriptsDir(), 'Dorvane Import.lua'), 'utf8')).toBe(
    readFileSync(pack.files.lua!, 'utf8'),
  );

  resolve.break('no-fcpxml no-xml no-media');
  const failed = await runResolve(pack, resolve.davinci);
  expect(failed).toMatchObject({ status: 'failed', text: expect.stringContaining('\nFAILED captions: 0') });
  expect(failed.text).toContain(`File > Import > Subtitle ${pack.files.srt};`);
});

test('Resolve is left to the agent when scripts do not reach it, and at once after Stop', async () => {
  const pack = await packageFor('davinci');
  const open = await studio(true);
  const unanswered = await runResolve(pack, open.davinci);
  expect([unanswered.status, open.tries()]).toEqual(['handed', 1]);
  expect(unanswered.text).toMatch(
    /^DaVinci Resolve Studio 19\.1 is open\. External scripting did not answer/,
  );

  const free = await runResolve(pack, { ...open.davinci, edition: 'free' });
  expect([free.text, open.tries()]).toEqual([
    expect.stringMatching(/^DaVinci Resolve \(free\) 19\.1 is open\. The free version only runs/),
    1,
  ]);

  const starting = await studio(false);
  const stop = new AbortController();
  const waiting = runResolve(pack, starting.davinci, { signal: stop.signal });
  await vi.waitUntil(() => starting.tries() === 1);
  stop.abort();
  expect((await waiting).status).toBe('handed');
});

test('After Effects is believed by its receipt, else by the project that it saved', async () => {
  const pack = await packageFor('aftereffects');
  const { result = '', aep = '', jsx = '' } = pack.files;
  const step = (name: string, ok: boolean) => ({ name, ok, detail: ok ? '' : 'no such file' });
  const receipt = (ok: boolean) => JSON.stringify({ ok, steps: [step('save', true), step('music', ok)] });
  const app = (script: string) => ({
    app: 'aftereffects' as const,
    installed: true,
    name: 'After Effects',
    version: '25.1',
    running: false,
    exe: program(inPrograms('AfterFX.exe'), script),
  });
  const writing = (ok: boolean) =>
    app(`[ "$1 $2" = "-r ${jsx}" ] && printf '%s' '${receipt(ok)}' > '${result}'`);
  expect(await runAfterEffects(pack, writing(true))).toMatchObject({
    status: 'built',
    text: expect.stringContaining(`and saved ${aep}.\nok save\nok music\nNEXT: screen.capture`),
  });
  writeFileSync(result, '{"ok":tr');
  expect(await runAfterEffects(pack, writing(false))).toMatchObject({
    status: 'failed',
    text: expect.stringMatching(/did not build all of .*\nok save\nFAILED music: no such file\n/),
  });

  writeFileSync(result, '');
  const silent = app('');
  const stopped = { signal: AbortSignal.abort() };
  expect(await runAfterEffects(pack, silent, stopped)).toMatchObject({ status: 'handed' });
  writeFileSync(aep, 'a project');
  speedUpClock();
  expect(await runAfterEffects(pack, { ...silent, running: true })).toMatchObject({ status: 'built' });
  const rendering = { ...pack, files: { ...pack.files, render: 'a.mp4' } };
  expect(await runAfterEffects(rendering, silent, stopped)).toMatchObject({
    status: 'handed',
    text: expect.stringContaining('may still be rendering. NEXT: files.wait a.mp4.'),
  });
  expect((await runAfterEffects(pack, { ...silent, exe: null })).text).toBe(
    'After Effects is not installed.',
  );
});

test('the other editors are told of step by step, under sections that the agent’s skills have', async () => {
  const overlays = [{ id: 'o1', dir: '/o/o1', pattern: 'f_%03d.png', first: 1, count: 60 }];
  const pack = await packageFor('premiere', { overlays });
  const silent = {
    ...pack,
    timeline: { ...pack.timeline, overlays: [] },
    files: { ...pack.files, srt: null },
  };
  inventory({});
  const { davinci, capcut, premiere } = await detectApps();
  const opened = path.join(host().app.paths.temp, 'premiere');
  const closed = {
    ...premiere,
    exe: program(inPrograms('Premiere.exe'), `touch '${opened}'`),
    version: '25.0',
  };

  const { text } = await runPremiere(pack, closed);
  await vi.waitUntil(() => existsSync(opened));
  expect(text).toContain('Premiere Pro 25.0 is starting. Premiere runs no script');
  expect(text).toContain('drag to the track/time: /o/o1/f_001.png at 1.00s on V2. Ctrl+S.');
  const plain = await runPremiere(silent, { ...closed, running: true });
  expect(plain.text).toContain('double-click the sequence. 3. (no captions) Ctrl+S.');

  const texts = [
    text,
    (await runResolve(pack, davinci)).text,
    (await runCapCut(pack, capcut, '/cut.mp4')).text,
    (await runCapCut(silent, capcut, null)).text,
    runExpress(pack, '/cut.mp4').text,
    runExpress(silent, null).text,
  ];
  expect(texts[2]).toContain('1. the cut video is /cut.mp4. 2. app.open CapCut');
  expect(texts[3]).toContain('1. first make the cut video in Dorvane with the captions OFF');
  expect(texts[4]).toContain('open https://express.adobe.com -> Create');
  expect(texts[5]).toMatch(/Captions file for reference: none\.$/);
  for (const told of texts) {
    const [, skill = '', section] = /NEXT \(([\w.]+) skill, "([^"]+)"\)/.exec(told) ?? [];
    expect(shippedSkills().get(skill)?.text).toContain(`## ${section}\n`);
  }
});

test('the tool names what it lacks, and keeps to the run’s folders', async () => {
  withTools(...interchangeToolSpecs);
  const call = async (args: UnknownRecord, context: Partial<ToolContext> = {}) =>
    findTool('footage.send-to-app')!.run(args, toolContext(context));
  const names = [
    'DaVinci Resolve 19',
    'resolve',
    'AE',
    'Adobe After Effects',
    'PPro',
    'pro',
    'Express',
    'Final Cut',
  ];
  expect(names.map(appKeyOf)).toEqual([
    'davinci',
    'davinci',
    'aftereffects',
    'aftereffects',
    'premiere',
    null,
    'express',
    null,
  ]);
  expect((await call({ app: 'Final Cut' })).text).toBe(
    'FAILED: unknown app "Final Cut" (davinci | capcut | premiere | aftereffects | express)',
  );
  expect((await call({ app: 'AE' })).text).toMatch(/^FAILED: there is no edit yet\. Make the edit first/);
  expect((await call({ app: 'AE', id: 'f1' })).text).toMatch(/^FAILED: there is no edit with id f1 yet\./);

  const { id, sources } = await editToHandOff(videos());
  inventory({});
  expect(await call({ app: 'AE', id })).toEqual({
    ok: false,
    text: "FAILED: After Effects is not installed on this computer. No other editor is installed. Tell the user, and offer Dorvane's own editor (footage.edit) or one of those.",
    error: {
      code: 'APP_NOT_FOUND',
      message: 'After Effects is not installed on this computer.',
      hint: 'edit it in Dorvane',
    },
  });
  program(inPrograms(...RESOLVE, 'Resolve.exe'));
  program(inLocal('CapCut', 'Apps', 'CapCut.exe'));
  expect(await call({ app: 'AE', path: sources[0]!.path })).toMatchObject({
    text: expect.stringContaining('Installed editors: DaVinci Resolve, CapCut. Tell'),
    error: { hint: 'use DaVinci Resolve or CapCut' },
  });
  const scopes = { scopes: cleanScopes({ folders: ['it'], files: false }), folderPaths: ['/elsewhere'] };
  expect((await call({ app: 'davinci' }, { bounds: { scopes } })).text).toContain(
    "outside this agent's folders",
  );
});
