// Recognises a shell command that would start a coding agent on a job. Nothing could follow or stop such a job.

const LABELS = new Map([
  ['claude', 'Claude Code'],
  ['codex', 'Codex'],
  ['gemini', 'Gemini CLI'],
  ['cursor-agent', 'Cursor Agent'],
  ['aider', 'Aider'],
  ['copilot', 'GitHub Copilot CLI'],
  ['grok', 'Grok CLI'],
]);

const NAME_CHARACTER = String.raw`[\w.\\/-]`;
const PROGRAM = new RegExp(
  String.raw`(?<!${NAME_CHARACTER})(${[...LABELS.keys()].join('|')})(?:\.(?:exe|cmd|ps1))?(?!${NAME_CHARACTER})`,
  'gi',
);
const LAUNCHER = String.raw`npx|call|start|exec|/[ck]|start-process|-filepath|-argumentlist|-command|(?:pwsh|powershell)(?:\.exe)?`;
const COMMAND_POSITION = new RegExp(
  String.raw`(?:^|[;|&({\r\n]|(?<![\w-])(?:${LAUNCHER}))[ \t"'\x60,]*$`,
  'i',
);
const HARMLESS_USE =
  /^(?:(?:-v|--version|-h|--help|doctor|update|migrate-installer|setup-token|login|logout)$|(?:mcp|config|install|auth)\b)/i;

export function codingAgentLaunch(command: string): { agent: string; label: string } | null {
  for (const { 0: written, 1: name = '', index } of command.matchAll(PROGRAM)) {
    const [rest = ''] = command.slice(index + written.length).split(/[;|&\r\n]/, 1);
    const job = rest.replace(/["'\s]+$/, '').trim();
    if (!job || HARMLESS_USE.test(job) || !COMMAND_POSITION.test(command.slice(0, index))) continue;
    const agent = name.toLowerCase();
    return { agent, label: LABELS.get(agent) ?? agent };
  }
  return null;
}

export function shellLaunchRefusal(label: string): string {
  return `FAILED [USE_CODE_BUILD]: that starts ${label} on a job, and shell.run cannot prove it got the job, see when it finishes or stop it — a timed-out shell leaves it running. Hand the job over with code.build (or code.claude for a question). Do not start a coding agent through shell.run, Start-Process or a detached window, and do not tell the user it is working unless code.build says so.`;
}
