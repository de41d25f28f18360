// The tools for coding work that goes on outside the run: hand a job over, look after it, and know what was started.
import { ONLY_READS, unverified } from '../../agent/reasoning/goal/coverage.ts';
import { changesOf, readCall } from '../../agent/safety/shell/command.ts';
import { pathsAmong } from '../../../shared/agent/tool-facts.ts';
import { placeOf } from '../../agent/safety/place-names.ts';
import { placesOfCommand } from '../../agent/tools/core/shell-tools.ts';
import { resolvePath } from '../../core/files/resolve-path.ts';
import type { UnknownRecord } from '../../../shared/basics/records.ts';
import { str } from '../../agent/tools/arguments.ts';
import { KEEPS_TO_ITSELF, type Tool } from '../../agent/tools/tool.ts';
import { lastName } from './launch/quoting.ts';
import { mayRunOnOpening } from './launch/runs-on-opening.ts';
import { getProcess } from './records/processes.ts';
import { serverPrompt } from '../../core/routes/server-prompts.ts';
import { buildCode, checkCall, CODE_BUILD_MS, listCodingAgents } from './tools/build.ts';
import { CODE_CLAUDE_MS, consultClaude } from './tools/claude.ts';
import { settleBuild, settleClaude, settleStart } from './tools/settle.ts';
import { CODE_START_MS, startCode } from './tools/start.ts';
import { actOnTerminal, CODE_TERMINAL_MS, openCode, reportActivity } from './tools/terminal.ts';

/** They run outside the program, and never need the screen, the mouse or the keyboard. */
const QUIET = { lane: 'quiet', ...KEEPS_TO_ITSELF } as const;
const BY_AGENT = unverified('another agent does the work, and its word is not proof of it');
const FOLDER_KEYS = ['cwd', 'folder', 'path'];
const wholePath = pathsAmong('file');

const openedFolder = (args: UnknownRecord) => resolvePath(str(args.folder ?? args.cwd ?? args.path));
const runsOnOpening = (args: UnknownRecord) => mayRunOnOpening(openedFolder(args), str(args.file));

/** "t3" tells a person nothing. */
function calledJob(id: string): string | undefined {
  const job = getProcess(id);
  return job && `${job.label}, ${lastName(job.cwd)}`;
}

export const codeTools: readonly Tool[] = [
  {
    name: 'code.start',
    summary: serverPrompt('tool.code.start', 2),
    args: String.raw`{ "brief": "add a dark mode toggle to the settings page", "cwd": "D:\\projects\\thing", "new"?: true, "agent": "claude" } — or { "continue": "t3", "brief": "continue: the login test still fails; fix it" }`,
    step: 'hand the job to a coding agent',
    ...QUIET,
    reachesAnyFile: true,
    actionClass: 'write',
    // It may do anything, and what it is told can come from a page.
    asks: true,
    settles: settleStart,
    called: calledJob,
    verifier: BY_AGENT,
    timeoutMs: CODE_START_MS,
    paths: FOLDER_KEYS,
    run: startCode,
  },
  {
    name: 'code.terminal',
    summary: serverPrompt('tool.code.terminal', 2),
    args: '{ "action": "show" | "wait" | "stop" | "answer" | "send", "id": "t3", "minutes": 20, "text": "yes" }',
    step: 'look after a coding job',
    ...QUIET,
    reachesAnyFile: true,
    actionClass: 'write',
    // Words for a coding agent are a job for it, or a yes to what it asks.
    asks: ({ action }) => /^\s*(?:send|answer)\s*$/i.test(str(action)),
    verifier: BY_AGENT,
    timeoutMs: CODE_TERMINAL_MS,
    paths: 'none',
    run: actOnTerminal,
  },
  {
    name: 'code.open',
    summary: serverPrompt('tool.code.open', 1),
    args: String.raw`{ "folder": "D:\\projects\\thing", "file": "src\\app.ts", "line": 42, "editor": "vscode" }`,
    step: (args) =>
      runsOnOpening(args)
        ? {
            text: 'open {name} in your code editor, which may start programs that lie in that folder',
            values: { name: placeOf(openedFolder(args)) },
          }
        : { text: 'open it in your code editor' },
    asks: runsOnOpening,
    ...KEEPS_TO_ITSELF,
    lane: 'present',
    actionClass: 'read',
    verifier: unverified(
      'the system says only that the editor was started, not that a window shows the file',
    ),
    // A file is named from its folder, or by a whole path.
    paths: (args) => [...FOLDER_KEYS.map((key) => args[key]), ...wholePath(args)],
    run: openCode,
  },
  {
    name: 'code.claude',
    summary: serverPrompt('tool.code.claude', 2),
    args: String.raw`{ "prompt": "add a test for the parser", "cwd": "D:\\projects\\thing" }`,
    step: 'ask Claude Code',
    counts: 'codeJobs',
    ...QUIET,
    reachesAnyFile: true,
    actionClass: 'write',
    asks: true,
    settles: settleClaude,
    verifier: BY_AGENT,
    timeoutMs: CODE_CLAUDE_MS,
    paths: ['cwd'],
    run: consultClaude,
  },
  {
    name: 'code.build',
    summary: serverPrompt('tool.code.build', 2),
    args: String.raw`{ "brief": "add CSV export to the report page, with a test", "cwd": "D:\\projects\\thing", "new"?: true, "rounds": 3 }`,
    step: 'have a coding agent build it',
    counts: 'codeJobs',
    ...QUIET,
    reachesAnyFile: true,
    actionClass: 'write',
    asks: true,
    settles: settleBuild,
    changes: (args) => changesOf(readCall(checkCall(args))),
    verifier: BY_AGENT,
    timeoutMs: CODE_BUILD_MS,
    paths: (args) => [...FOLDER_KEYS.map((key) => args[key]), ...placesOfCommand(checkCall(args))],
    run: buildCode,
  },
  {
    name: 'code.agents',
    summary: serverPrompt('tool.code.agents', 2),
    args: '{}',
    step: 'see which coding agents there are',
    counts: null,
    ...QUIET,
    actionClass: 'read',
    verifier: ONLY_READS,
    paths: 'none',
    run: listCodingAgents,
  },
  {
    name: 'dorvane.activity',
    summary: serverPrompt('tool.dorvane.activity', 1),
    args: '{} for everything, or { "id": "t3" } for one job in full',
    step: 'check what is running',
    ...QUIET,
    actionClass: 'read',
    verifier: ONLY_READS,
    paths: 'none',
    run: reportActivity,
  },
];
