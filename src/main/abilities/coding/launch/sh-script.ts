// The launch scripts for Linux and macOS.
import { cutText, firstLine } from '../../../../shared/text/cut.ts';
import { type LaunchArgument, PROMPT, PROMPT_FILE } from '../catalogue/coding-tools.ts';
import { safeTitle, shQuote } from './quoting.ts';
import {
  type AgentScript,
  type CommandScript,
  FINISHED,
  MARKER,
  NO_FOLDER,
  NOT_STARTED,
  type ScriptFacts,
  SHOWN_COMMAND_CHARS,
} from './script-facts.ts';

const say = (text: string) => `printf '%s\\n' ${text}`;

function shPrologue({ title, logFile, doneFile, pidFile, cwd }: ScriptFacts): string[] {
  return [
    `printf '\\033]0;%s\\007' ${shQuote(safeTitle(title))}`,
    `LOG=${shQuote(logFile)}`,
    `DONE=${shQuote(doneFile)}`,
    // With -C a file that is there already is not written to.
    `(set -C; echo $$ > ${shQuote(pidFile)}) 2>/dev/null || exit 0`,
    `cd ${shQuote(cwd)} || {`,
    `  ${say(shQuote(NO_FOLDER))} >> "$LOG"`,
    `  echo ${NOT_STARTED} > "$DONE"`,
    `  exit ${NOT_STARTED}`,
    '}',
  ];
}

/** Shows what the work prints and logs it, at once. The exit code leaves the pipe through a file. */
function shownAndLogged(work: string): string[] {
  return [`( ${work} 2>&1; echo $? > "$DONE.tmp" ) | tee -a "$LOG"`];
}

function shEpilogue(): string[] {
  return [
    'CODE=$(cat "$DONE.tmp" 2>/dev/null)',
    'CODE=${CODE:-1}',
    // On a line of its own, even after a question that has no end.
    `${say(`'' "${MARKER}exit $CODE"`)} >> "$LOG"`,
    'echo "$CODE" > "$DONE"',
    'rm -f "$DONE.tmp"',
    say(`'' "Finished (exit $CODE). ${FINISHED}"`),
  ];
}

function shArgs(args: readonly LaunchArgument[]): string {
  const written = (argument: LaunchArgument) => {
    if (argument === PROMPT) return '"$PROMPT_ARG"';
    return argument === PROMPT_FILE ? '"$PROMPT_FILE"' : shQuote(argument);
  };
  return args.map(written).join(' ');
}

/** A command's output loses its last line ends, so they are held by a character that goes afterwards. */
const READ_PROMPT_ARGUMENT = ['PROMPT_ARG=$(cat "$PROMPT_FILE"; echo .)', 'PROMPT_ARG=${PROMPT_ARG%.}'];

export function shAgentScript(job: AgentScript): string {
  const { label, exe, mode, promptFile, cwd } = job;
  const input = mode.stdin ? '"$PROMPT_FILE"' : '/dev/null';
  return joined([
    '#!/bin/sh',
    `# Dorvane: ${safeTitle(label)} job. Generated; safe to delete.`,
    ...shPrologue(job),
    `PROMPT_FILE=${shQuote(promptFile)}`,
    ...(mode.args.includes(PROMPT) ? READ_PROMPT_ARGUMENT : []),
    say(shQuote(`Dorvane handed this to ${label}:`)),
    `sed 's/^/  /' "$PROMPT_FILE"`,
    say("'' ''"),
    `${say(shQuote(`${MARKER}${label} started in ${cwd}`))} >> "$LOG"`,
    ...shownAndLogged(`${shQuote(exe)} ${shArgs(mode.args)} < ${input}`),
    ...shEpilogue(),
  ]);
}

export function shCommandScript(job: CommandScript): string {
  const shown = cutText(firstLine(job.command), SHOWN_COMMAND_CHARS);
  return joined([
    '#!/bin/sh',
    '# Dorvane: a command. Generated; safe to delete.',
    ...shPrologue(job),
    ...Object.entries(job.env).map(([name, value]) => `export ${name}=${shQuote(value)}`),
    say(`'Dorvane is running:' ${shQuote(`  ${shown}`)} ''`),
    ...shownAndLogged(`bash ${shQuote(job.commandFile)} < /dev/null`),
    ...shEpilogue(),
  ]);
}

function joined(lines: readonly string[]): string {
  return `${lines.join('\n')}\n`;
}
