// What Dorvane knows of each coding agent and code editor: how it is found, handed a job and brought up to date.
import { win32 } from 'node:path';
import { splitWords } from '../../../../shared/text/strings.ts';

/** Replaced by the whole brief, as one argument. */
export const PROMPT = Symbol('prompt');
/** Replaced by the path of the file that holds the brief. */
export const PROMPT_FILE = Symbol('prompt file');
export type LaunchArgument = string | typeof PROMPT | typeof PROMPT_FILE;

/** How a job is handed over without a conversation. */
export interface LaunchMode {
  args: readonly LaunchArgument[];
  /** The brief is fed to its standard input. */
  stdin: boolean;
}

export interface CodingTool {
  id: string;
  kind: 'agent' | 'editor';
  /** For the person and the model. */
  label: string;
  /** Names on the search path, tried in order. */
  commands: readonly [string, ...string[]];
  headless?: LaunchMode;
  /** Started so, it changes files in the folder that it is given, and does nothing else without being asked. */
  keepsToFolder?: true;
  /** Goes on with its last conversation in the folder. Only where the tool documents that. */
  resume?: LaunchMode;
  /** The arguments of its own update command. */
  update?: readonly string[];
}

const onInput = (args: string): LaunchMode => ({ args: splitWords(args), stdin: true });
const asArguments = (...args: LaunchArgument[]): LaunchMode => ({ args, stdin: false });

/** The order decides every "first installed" choice. */
export const CODING_TOOLS: readonly CodingTool[] = [
  {
    id: 'claude',
    kind: 'agent',
    label: 'Claude Code',
    commands: ['claude'],
    headless: onInput('-p --permission-mode acceptEdits'),
    keepsToFolder: true,
    resume: onInput('-p --continue --permission-mode acceptEdits'),
    update: ['update'],
  },
  {
    id: 'codex',
    kind: 'agent',
    label: 'Codex',
    commands: ['codex'],
    headless: onInput('exec --full-auto --skip-git-repo-check -'),
    keepsToFolder: true,
    resume: onInput('exec --full-auto --skip-git-repo-check resume --last -'),
    update: ['update'],
  },
  {
    id: 'gemini',
    kind: 'agent',
    label: 'Gemini CLI',
    commands: ['gemini'],
    headless: onInput('--yolo'),
  },
  {
    id: 'cursor',
    kind: 'agent',
    label: 'Cursor Agent',
    commands: ['cursor-agent'],
    headless: onInput('-p --force'),
  },
  {
    id: 'copilot',
    kind: 'agent',
    label: 'GitHub Copilot CLI',
    commands: ['copilot'],
    headless: asArguments('-p', PROMPT, '--allow-all-tools'),
  },
  {
    id: 'aider',
    kind: 'agent',
    label: 'Aider',
    commands: ['aider'],
    headless: asArguments('--yes-always', '--message-file', PROMPT_FILE),
    resume: asArguments('--yes-always', '--restore-chat-history', '--message-file', PROMPT_FILE),
  },
  {
    id: 'grok',
    kind: 'agent',
    label: 'Grok CLI',
    commands: ['grok'],
    headless: asArguments('--prompt', PROMPT),
  },
  {
    id: 'vscode',
    kind: 'editor',
    label: 'VS Code',
    commands: ['code'],
    update: ['--update-extensions'],
  },
  { id: 'cursor-ide', kind: 'editor', label: 'Cursor', commands: ['cursor'] },
  { id: 'windsurf', kind: 'editor', label: 'Windsurf', commands: ['windsurf'] },
];

export function toolSpec(id: string): CodingTool | undefined {
  return CODING_TOOLS.find((tool) => tool.id === id);
}

export function isCodingAgent(id: string): boolean {
  return toolSpec(id)?.kind === 'agent';
}

/** Its label, or the id of a tool that is not in the table. */
export function agentLabel(id: string): string {
  return toolSpec(id)?.label ?? id;
}

/** Where Windows installers put a tool that is not on the search path. */
export function knownPaths(id: string, env: NodeJS.ProcessEnv): string[] {
  const { LOCALAPPDATA: local = '', ProgramFiles: programs = 'C:\\Program Files', USERPROFILE: user } = env;
  const code = ['Microsoft VS Code', 'bin', 'code.cmd'];
  const paths: Partial<Record<string, string[]>> = {
    vscode: [win32.join(local, 'Programs', ...code), win32.join(programs, ...code)],
    'cursor-ide': [win32.join(local, 'Programs', 'cursor', 'resources', 'app', 'bin', 'cursor.cmd')],
    windsurf: [win32.join(local, 'Programs', 'Windsurf', 'bin', 'windsurf.cmd')],
    claude: user ? [win32.join(user, '.local', 'bin', 'claude.exe')] : [],
  };
  // Without its variable, a path would lead into whatever folder is current.
  return (paths[id] ?? []).filter(win32.isAbsolute);
}

interface Installed {
  id: string;
}

function installedOf(kind: CodingTool['kind'], detected: readonly Installed[]): string[] {
  return CODING_TOOLS.filter((tool) => tool.kind === kind && detected.some(({ id }) => id === tool.id)).map(
    ({ id }) => id,
  );
}

/** The preferred agent when it is installed and able, else the first able one, else the first. */
export function pickCodingAgent(
  detected: readonly Installed[],
  preferred: string,
  able: (id: string) => boolean = () => true,
): string | undefined {
  const candidates = installedOf('agent', detected);
  const wanted = preferred.trim().toLowerCase();
  if (wanted !== 'auto' && candidates.includes(wanted) && able(wanted)) return wanted;
  return candidates.find(able) ?? candidates[0];
}

export function pickEditor(detected: readonly Installed[]): string | undefined {
  return installedOf('editor', detected)[0];
}
