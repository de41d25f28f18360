// The tasks of a project that people ask for in so many words: "run the tests", "build it", "commit this". What a task runs
// stands in the project's own files, so a yes is needed unless the person has just named it.
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { orElse } from '../../../../../shared/basics/attempt.ts';
import { asRecord, toText } from '../../../../../shared/basics/records.ts';
import { splitWords } from '../../../../../shared/text/strings.ts';
import { wordSet } from '../../../../../shared/text/word-sets.ts';
import type { Word } from '../words.ts';

/** What the task is called stands in the words, behind those that only say that one is to be run. */
const RUNNERS: ReadonlyMap<string, RegExp> = new Map(
  Object.entries({
    'npm pnpm yarn bun': /^(?:(?:run|run-script) )?(?<task>[a-z][\w:.-]*)(?: --(?: [\w./:=-]+)*)?$/,
    'make just task': /^(?:-j ?\d* ?|-s ?|-k ?|-n ?|--dry-run ?)*(?<task>\w[\w:.-]*)?$/,
    'cargo go dotnet mvn mvnw gradle gradlew swift zig':
      /^(?:-q )?(?<task>test|build|check|fmt|format|lint|clippy|vet|compile|package|clean|run)\b/,
    'pytest unittest vitest jest mocha ctest phpunit rspec tox': /^(?:run ?)?(?:[\w./:=-]+ ?)*$/,
    'tsc eslint prettier oxlint oxfmt ruff black mypy latexmk pdflatex xelatex lualatex':
      /^(?:(?:--?[\w=-]+|[\w./-]+) ?)*$/,
  }).flatMap(([names, form]) => splitWords(names).map((name) => [name, form] as const)),
);

const OF_PROGRAM: Readonly<Record<string, string>> = {
  tsc: 'check',
  eslint: 'lint',
  oxlint: 'lint',
  ruff: 'lint',
  mypy: 'check',
  prettier: 'format',
  oxfmt: 'format',
  black: 'format',
  make: 'make',
  latexmk: 'build',
  pdflatex: 'build',
  xelatex: 'build',
  lualatex: 'build',
};

/** Of npm itself: these are no scripts of the project. */
const OWN_COMMANDS = wordSet(`
  install i ci add uninstall remove rm un update upgrade up publish login logout adduser exec x init create link unlink
  pkg config set token owner access deprecate unpublish version dist-tag cache audit fund prune dedupe rebuild pack`);

const GIT_TASKS = /^(?:commit|pull|fetch|stash|merge|rebase|switch|cherry-pick|add)$/;
/** With these a commit, a change or a branch is lost, or another program runs. */
const GIT_LOSES =
  /(?:^| )(?:-[a-zA-Z]*[fcC]|--force\S*|--hard|--discard-changes|--amend|drop|clear|--exec\S*|-x|--upload-pack\S*)(?: |=|$)/;
const GIT_ELSEWHERE = /:|^[./~]|^-.*=/;
/** They run another program, go by other settings, or work in another place than the project. */
const STRANGE =
  /^--?(?:exec|toolexec|config|plugin|rootdir|require|import|eval|rulesdir|resolve-plugins\S*|init-script|settings|file|directory|shell-escape)\b|^-+\w*latex=|^-[cCIrXe]$|^-D|^[A-Z_]+=|^[/~]|(?:^|[/=])\.\.(?:\/|$)|:\/\//;

function gitTask(given: readonly Word[]): string | null {
  const [task = '', ...others] = given.map(({ text }) => text);
  // The message of a commit is no option.
  const isMessage = (at: number) => /^(?:-[a-z]*m|--message)$/.test(others[at - 1] ?? '');
  const words = others.filter((_, at) => !isMessage(at));
  const isElsewhere = /^(?:pull|fetch)$/.test(task) && words.some((word) => GIT_ELSEWHERE.test(word));
  return GIT_TASKS.test(task) && !GIT_LOSES.test(words.join(' ')) && !isElsewhere ? task : null;
}

/** The task that a command runs, as people would call it. Null for any other command. */
export function projectTask(name: string, given: readonly Word[]): string | null {
  if (given.some(({ unknown, secret, found }) => unknown || secret || found)) return null;
  const said = given.map(({ text }) => text).join(' ');
  if (name === 'git') return gitTask(given);
  // To dotnet, "-c" is how it builds.
  const isPlain = given.every(
    ({ text }, at) => !STRANGE.test(text) || /^(?:release|debug)$/i.test(given[at + 1]?.text ?? ''),
  );
  if (!isPlain) return null;
  // So it runs what the project has, and fetches nothing.
  if (name === 'npx') {
    const [program, ...rest] = given.slice(/^--no(?:-install)?$/.test(given[0]?.text ?? '') ? 1 : 0);
    return program ? projectTask(program.text, rest) : null;
  }
  const form = RUNNERS.get(name.replace(/^\.\//, ''));
  const match = form?.exec(said);
  if (!match) return null;
  const task = match.groups?.task ?? OF_PROGRAM[name] ?? 'test';
  return OWN_COMMANDS.has(task) ? null : task;
}

/** Where a project says what its tasks run. Others have that in their program. */
const SAYS_TASKS: readonly (readonly [runner: RegExp, files: readonly string[]])[] = [
  [/^make$/, ['GNUmakefile', 'makefile', 'Makefile']],
  [/^just$/, ['justfile', 'Justfile']],
  [/^task$/, ['Taskfile.yml', 'Taskfile.yaml']],
];

/** What a task runs, as the project's own file has it. */
export function linesOfTask(name: string, task: string, folder: string): string | undefined {
  const textOf = (file: string) => orElse(() => readFileSync(join(folder, file), 'utf8'), '');
  if (/^(?:npm|pnpm|yarn|bun)$/.test(name)) {
    const { scripts } = asRecord(orElse(() => JSON.parse(textOf('package.json')) as unknown, {}));
    const lines = [`pre${task}`, task, `post${task}`].flatMap(
      (each) => toText(asRecord(scripts)[each]) || [],
    );
    return lines.join('\n') || undefined;
  }
  const [, files = []] = SAYS_TASKS.find(([runner]) => runner.test(name)) ?? [];
  return files.map(textOf).find(Boolean);
}
