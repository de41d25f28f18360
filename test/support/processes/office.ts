// Stands in for Windows PowerShell with Office behind it: a real process that answers every script as it is told.
import { existsSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { platform } from '../../../src/platform/current.ts';
import { encodedCommand } from './encoded-command.ts';
import { standInProgram } from './stand-in-program.ts';

const ALL_INSTALLED = {
  ok: true,
  word: true,
  excel: true,
  outlook: true,
  mailto: 'Outlook.URL.mailto.15',
  outlookProfiles: 1,
};

/** A script of the Office tools, or its answer. */
const OWN_FILE = /dorvane-\w+-office-/;

export interface StandInOffice {
  /** What the next scripts answer: a record, or a text as it stands. Before the first, they leave no answer. */
  answer(given: object | string): void;
  /** The scripts that were run, without the one that asks what is installed. */
  scripts(): string[];
  /** How many processes were started. */
  started(): number;
  /** What PowerShell was asked for beside those. */
  commands(): string[];
  /** The scripts and answers that are still in the temporary folder. */
  leftovers(): string[];
}

/** `hangs` is the shell line that a script waits with in place of an answer. */
export function standInOffice(installed: object = {}, hangs = ''): StandInOffice {
  const { temp } = platform().app.paths;
  const file = (name: string) => path.join(temp, `office-${name}`);
  const write = (name: string, given: object | string) =>
    writeFileSync(file(name), typeof given === 'string' ? given : JSON.stringify(given));
  write('probe', { ...ALL_INSTALLED, ...installed });
  const runs = standInProgram(
    'powershell.exe',
    [
      'for script; do :; done',
      // The program has other uses for PowerShell.
      'case "$script" in *dorvane-*-office-*) ;; *) exit 1 ;; esac',
      String.raw`answer=$(tr -d '\r' < "$script" | sed -n "s/^\$answerPath = '\(.*\)'$/\1/p")`,
      `if grep -q 'function Has' "$script"; then cp '${file('probe')}' "$answer"; exit; fi`,
      `cat "$script" >> '${file('scripts')}'; printf '\\0' >> '${file('scripts')}'`,
      hangs,
      `[ -e '${file('answer')}' ] && cp '${file('answer')}' "$answer"`,
    ].join('\n'),
  );
  const asked = () => runs().map(encodedCommand);
  return {
    answer: (given) => write('answer', given),
    scripts: () =>
      existsSync(file('scripts')) ? readFileSync(file('scripts'), 'utf8').split('\0').slice(0, -1) : [],
    started: () => asked().filter((script) => OWN_FILE.test(script)).length,
    commands: () => asked().filter((script) => !OWN_FILE.test(script)),
    leftovers: () => readdirSync(temp).filter((name) => OWN_FILE.test(name)),
  };
}
