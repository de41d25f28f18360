// Operations that an app offers itself: their declarations, what a person may add, and running one with its proof.
import { mkdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { withScriptedHelper } from '../../../../../test/support/browser/bridge.ts';
import { runTool, toolText } from '../../../../../test/support/agent/desktop-tools.ts';
import { consoleLines } from '../../../../../test/support/console-lines.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { useHelperPeer } from '../../../../../test/support/helper-peer/use-helper-peer.ts';
import { risky } from '../../../agent/tools/guards.ts';
import { registerTools } from '../../../agent/tools/registry.ts';
import { BUILT_IN, CHESS, FILES, WRITER } from './built-in.ts';
import { permitted } from './grants.ts';
import { loadManifest } from './manifest/load-manifest.ts';
import { patternProblem } from './manifest/operations.ts';
import { checkProof, planOperation } from './planning.ts';
import { integrationById, integrationFor } from './registry.ts';
import { integrationsFolder, startIntegrations } from './start.ts';
import { appToolSpecs } from './tools.ts';

useFakeHost();

/** A manifest that is in order, but for what a case changes. */
function lamp({ operation = {}, ...changes }: Record<string, unknown> & { operation?: object } = {}) {
  return {
    sdk: '1.0',
    id: 'lamp',
    title: 'Lamp',
    version: '1.0',
    permissions: { hosts: ['www.lamp.test'], processes: ['Lamp.exe'], maxRisk: 'reversible' },
    operations: [
      {
        name: 'dim',
        summary: 'dim the lamp',
        risk: 'reversible',
        args: [{ name: 'level', type: 'number', required: true, max: 9, describe: 'from 0 to 9' }],
        proves: { key: 'level', must: 'equals', expected: '{level}', describe: 'the lamp is at {level}' },
        fallback: [{ kind: 'activate', target: 'dial {level}' }],
        ...operation,
      },
    ],
    fixtures: [
      { operation: 'dim', args: { level: 3 }, expect: 'proved', before: {}, after: { level: 3 } },
      { operation: 'dim', args: { level: 11 }, expect: 'refused' },
    ],
    ...changes,
  };
}

function addFile(file: string, content: string): void {
  mkdirSync(integrationsFolder(), { recursive: true });
  writeFileSync(path.join(integrationsFolder(), file), content);
}

test('the built-in integrations hold the model to what they declare', () => {
  const final = BUILT_IN.flatMap(({ operations }) =>
    operations.filter(({ risk }) => risk === 'irreversible'),
  );
  expect(final.flatMap(({ fallback }) => fallback({}))).toEqual([]);
  const plays = (move: string) => planOperation(CHESS, 'makeMove', { move }).ok;
  expect(['e4', 'Nf3', 'exd5', 'e8=Q+', 'O-O-O#'].filter(plays)).toHaveLength(5);
  expect(['e9', 'castle', '  '].filter(plays)).toEqual([]);
  expect(planOperation(CHESS, 'startGame', { minutes: '12' })).toMatchObject({
    plan: { args: { minutes: 12 } },
  });
  expect(planOperation(FILES, 'createFolder', { name: 'a/b' }).ok).toBe(false);
  expect(planOperation(CHESS, 'castle', {})).toMatchObject({
    refused: expect.stringMatching(/no operation called "castle"\. It can do: .*chess\.makeMove\(move\)/),
  });
  expect(planOperation(WRITER, 'save', { now: true })).toMatchObject({
    refused: 'Writer.save: "now" is not an argument of this operation (it takes no arguments)',
  });
  const { proves } = CHESS.operations[2]!;
  expect(checkProof(proves, {}, {}, { result: 'lost' }).proved).toBe(false);
  expect(checkProof(proves, {}, { result: '' }, { result: 'lost' }).proved).toBe(true);
});

test.each([
  ['no object', 5, ['the manifest is not an object']],
  ['newer', lamp({ sdk: '1.1' }), ['this is written for SDK 1.1 and the app speaks 1.0']],
  [
    'for every host',
    lamp({ permissions: { hosts: ['*.lamp.test'], maxRisk: 'reversible' } }),
    ['"*.lamp.test" is not a hostname', '"*.lamp.test" is a wildcard — name the hosts, one at a time'],
  ],
  [
    'bolder than it asked to be',
    lamp({ operation: { risk: 'irreversible' } }),
    [
      'lamp.dim: declared irreversible but the manifest only asked permission for reversible',
      'lamp.dim: irreversible operations may not declare a keyboard fallback',
    ],
  ],
  [
    'without an example',
    lamp({ fixtures: [] }),
    ['lamp.dim: has no fixture — every operation must ship a worked example'],
  ],
  [
    'disproved by its example',
    lamp({ fixtures: [{ operation: 'dim', args: { level: 3 }, expect: 'proved', after: { level: 4 } }] }),
    ['lamp.dim: the fixture expected proved and the verifier said unproved — level is "4", not "3"'],
  ],
])('a manifest that is %s is refused with the reason', (_, manifest, problems) => {
  expect(loadManifest(manifest)).toEqual({ ok: false, problems });
});

test('a pattern that could hang is refused', () => {
  const patterns = ['', '(a+)+', 'a{100,}', '(', '^[a-h][1-8]$'];
  expect(patterns.map((pattern) => patternProblem(pattern) === null)).toEqual([
    false,
    false,
    false,
    false,
    true,
  ]);
});

test('what a person has added is known at the next start, and does nothing until it is allowed', async () => {
  addFile('a-broken.json', '{');
  addFile('b-wrong.json', JSON.stringify(lamp({ id: 'X' })));
  addFile('c-lamp.JSON', JSON.stringify(lamp()));
  const lines = consoleLines();
  await startIntegrations();
  expect(lines.join('\n')).toMatch(
    /a-broken\.json could not be read:[^]*b-wrong\.json was not loaded:\n {2}id/,
  );
  const place = { url: 'https://me@home.lamp.test:8080/on' };
  expect(permitted(integrationById('lamp')!, place)).toBe('Lamp has not been allowed to do anything yet');
  expect(integrationFor('WINWORD.EXE')).toBe(WRITER);
  expect(permitted(CHESS, { url: 'https://www.lichess.org/abc' })).toBeNull();
  for (const url of ['https://notlichess.org', String.raw`https://evil.test\@lichess.org/`])
    expect(permitted(CHESS, { url })).toMatch(/was not allowed to act on/);
});

describe('on Windows', () => {
  const peer = useHelperPeer();
  let unregister: () => void;
  beforeAll(() => void (unregister = registerTools(appToolSpecs)));
  afterAll(() => unregister());

  test('a move in the open tab counts when the board shows it', async () => {
    await startIntegrations();
    const helper = await withScriptedHelper();
    let lastMove = 'e5';
    const game = () => ({
      integration: 'chess',
      url: 'https://lichess.org/x',
      state: { lastMove, clock: 60 },
    });
    helper.on('app.state', game).on('app.operation', ({ args }) => {
      lastMove = String((args as { move: string }).move);
      return {};
    });
    expect(await toolText('app.state')).toMatch(/^Chess \(chess v1\.0\)\nstate: lastMove=e5 {2}clock=60\n/);
    const played = await runTool('app.do', { operation: 'makeMove', args: { move: 'Nf3' } });
    expect(played).toMatchObject({ ok: true, text: 'the board played Nf3. (lastMove=Nf3  clock=60)' });

    helper.on('app.operation', () => ({}));
    expect(await toolText('app.do', { operation: 'makeMove', args: { move: 'd4' } })).toBe(
      'FAILED [UNPROVEN]: makeMove was accepted but lastMove is "Nf3", not "d4".',
    );
    expect(await toolText('app.do', { operation: 'makeMove', args: { move: 'e9' } })).toMatch(
      /^FAILED \[BAD_ARGS\]: Chess\.makeMove: "move" is not in the form/,
    );
    expect(risky('app.do', { operation: 'resign' })).toBe(true);
    expect(risky('app.do', { operation: 'makeMove' })).toBe(false);
  });

  test('an app that nothing can ask gets its steps listed', async () => {
    await startIntegrations();
    peer().always('fg', { process: 'explorer', title: 'Documents' });
    expect(await toolText('app.do', { operation: 'createFolder', args: { name: 'Tax' } })).toMatch(
      /^FAILED: files is not connected[^]*:\n- focus the list\n- name it Tax$/,
    );
    expect(await toolText('app.do', { operation: 'deleteItem', args: { name: 'Tax' } })).toContain(
      'has no keyboard equivalent',
    );
  });
});
