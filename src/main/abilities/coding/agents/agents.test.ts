// Who writes the code: what the person says and has chosen, what is installed, and what can take work.
import { afterEach, describe, expect, it, test, vi } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { standInProgram } from '../../../../../test/support/processes/stand-in-program.ts';
import { makeProject } from '../../../../../test/support/project-folder.ts';
import { loadChoices, rememberCodingChoice } from '../../../agent/tools/prompt/stored-choices.ts';
import { privately } from '../../../core/store/incognito.ts';
import { setSettings } from '../../../core/store/settings.ts';
import { freshenCodingTool } from '../catalogue/updates.ts';
import { agentNamed, toolIdOf } from './agent-names.ts';
import { noteAgentOutcome, resetAgentStates } from './agent-state.ts';
import { chooseAgent } from './choose-agent.ts';
import { answersCodingQuestion, decideCoding, type InstalledAgent } from './route.ts';
import { verifyCommandFor } from './verify-command.ts';

useFakeHost({ os: 'linux' });
afterEach(resetAgentStates);

const CLAUDE = { id: 'claude', label: 'Claude Code' };
const CODEX = { id: 'codex', label: 'Codex' };

test.each<[string, string | null, InstalledAgent[] | null, string, string]>([
  [
    'build a bot with codex',
    null,
    [CLAUDE, CODEX],
    'none',
    'handoff Codex, Claude Code: named in the request',
  ],
  ['use codex for this', null, null, 'none', 'handoff Codex: named in the request'],
  ['use gemini for this', null, [CODEX], 'none', 'quillet: Gemini CLI is not installed here'],
  ['build a bot', null, null, 'auto', 'unknown: the coding-agent probe did not answer in time'],
  ['build a bot', null, [], 'auto', 'quillet: no coding agent is installed'],
  ['build a bot', null, [CODEX], 'none', 'quillet: Settings say: no coding agent'],
  [
    'build a bot',
    null,
    [CLAUDE, CODEX],
    'auto',
    'handoff Claude Code, Codex: Settings say: the first installed',
  ],
  ['build a bot', null, [CLAUDE, CODEX], 'codex', 'handoff Codex, Claude Code: chosen in Settings'],
  ['build a bot', null, [CODEX], 'vscode', 'ask Codex: never chosen, and coding agents are installed'],
  ['Claude', 'build a bot', [CODEX, CLAUDE], 'none', 'handoff Claude Code, Codex: named in the request'],
  [
    'Codex, not Claude',
    'build a bot',
    [CLAUDE, CODEX],
    'none',
    'handoff Codex, Claude Code: named in the request',
  ],
  ['not Codex', 'build a bot', [CODEX], 'none', 'quillet: Settings say: no coding agent'],
  ['you do it.', 'build a bot', [CODEX], 'auto', 'quillet: named in the request'],
])('"%s" after %s, with %j and the setting %s: %s', (task, follows, installed, setting, expected) => {
  const { kind, agents, why } = decideCoding(task, follows, installed, setting);
  expect(`${[kind, agents.join(', ')].filter(Boolean).join(' ')}: ${why}`).toBe(expected);
});

it('remembers the answer to its question, but not in incognito', () => {
  expect(answersCodingQuestion('Claude', 'build a bot')).toBe(true);
  expect(answersCodingQuestion('Claude', null)).toBe(false);
  privately(() => decideCoding('Claude', 'build a bot', null, 'none'));
  expect(loadChoices()).toEqual([]);
  decideCoding('Claude', 'build a bot', null, 'none');
  expect(loadChoices()).toMatchObject([{ tool: 'claude', area: 'coding', use: true, said: 'Claude' }]);
  expect(decideCoding('fix the bot', null, [CODEX, CLAUDE], 'none').why).toBe('the person chose it before');
});

it('hears which agent is meant', () => {
  expect(['Any', '', 'use open ai codex', 'xai', 'كلود', 'the terminal'].map(agentNamed)).toEqual([
    null,
    null,
    'codex',
    'grok',
    'claude',
    null,
  ]);
  expect(['Claude Code', 'command', 'Windsurf'].map(toolIdOf)).toEqual(['claude', 'command', 'other']);
});

describe('the choice', () => {
  it('falls back to an agent that is there and can work, and says so', async () => {
    standInProgram('claude', 'echo 2.0.1');
    standInProgram('aider', 'echo aider 0.8');
    expect(await chooseAgent('')).toMatchObject({
      text: expect.stringContaining('[NO_CODING_AGENT]: the person has not'),
    });
    expect(await chooseAgent('codex')).toMatchObject({
      kind: 'claude',
      version: '2.0.1',
      note: 'Codex is not installed; used Claude Code instead; Claude Code checked for updates: 2.0.1',
    });
    noteAgentOutcome('claude', false, 'Claude usage limit reached.');
    rememberCodingChoice('claude', 'use claude');
    expect(await chooseAgent('')).toMatchObject({
      kind: 'aider',
      note: expect.stringMatching(
        /^Claude Code has reached its usage limit; it can be tried again at [\d:]+; used Aider instead$/,
      ),
    });
    noteAgentOutcome('aider', false, 'Error: API key not found');
    expect(await chooseAgent('')).toMatchObject({
      ok: false,
      text: expect.stringMatching(/^FAILED \[AGENT_UNAVAILABLE\]: Claude Code has .*; Aider is signed out/),
    });
    noteAgentOutcome('aider', true, 'Done');
    expect(await chooseAgent('aider')).toMatchObject({ kind: 'aider', note: '' });
  });

  it('finds nothing where nothing works', async () => {
    setSettings({ agentCodingTool: 'auto' });
    expect(await chooseAgent('')).toMatchObject({
      text: expect.stringContaining('looked for Claude Code, Codex'),
    });
  });
});

describe('an update', () => {
  it('is tried once a day, and a job waits for it only so long', async () => {
    const runs = standInProgram(
      'codex',
      '[ "$1" = update ] && { echo "Now at the latest version"; exit 3; }',
    );
    const update = () => freshenCodingTool('codex', 'codex');
    const [first, joined] = await Promise.all([update(), update()]);
    expect(first.line).toBe(
      'Codex could not update (Now at the latest version); using the installed version',
    );
    expect(joined).toBe(first);
    expect((await update()).line).toBe('Codex was brought up to date in the last day');
    vi.setSystemTime(Date.now() - 7_200_000);
    await update();
    vi.useRealTimers();
    expect(runs()).toHaveLength(2);
    expect((await freshenCodingTool('gemini', 'gemini')).line).toBe('Gemini CLI updates itself');
    standInProgram('claude', 'sleep 1');
    expect(await freshenCodingTool('claude', 'claude', 10)).toMatchObject({ state: 'slow' });
  });
});

test.each<[string, Record<string, string>, string]>([
  ['its test script', { 'package.json': '{"scripts":{"test":"vitest"}}', 'yarn.lock': '' }, 'yarn test'],
  [
    'another script without tests',
    { 'package.json': '{"scripts":{"test":"echo \\"no test specified\\"","build":"x"}}' },
    'npm run build',
  ],
  ['its language', { 'Cargo.toml': '' }, 'cargo test'],
  ['its tests in Python', { 'tests/test_a.py': '' }, 'python -m pytest -q'],
  ['its Makefile', { Makefile: 'all:\n\ttrue\ntest: all\n' }, 'make test'],
  ['nothing', { 'a.txt': '' }, ''],
])('a project is checked by %s', async (_, files, command) => {
  expect((await verifyCommandFor(makeProject([], files))).command).toBe(command);
});
