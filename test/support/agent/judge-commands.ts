// What becomes of a command of the agent's, without running it: for tests, and for trying lines by hand. Each line of the input is
// a shell ("linux", "prompt" or "powershell"), a tab, and a command, in which "⏎" stands for a line break and "@HOME@" for the home
// folder:
//
//     node test/support/agent/judge-commands.ts <lines.tsv
import { readFileSync } from 'node:fs';
import { cardWords } from '../../../src/main/agent/loop/reply/card-list.ts';
import { mayOnlyLook } from '../../../src/main/agent/safety/shell/acts.ts';
import { onlyUndoable, readCommand } from '../../../src/main/agent/safety/shell/command.ts';
import { keepTree, unread } from '../../../src/main/agent/safety/shell/read/trees.ts';
import { shellTools } from '../../../src/main/agent/tools/core/shell-tools.ts';
import { registerTools } from '../../../src/main/agent/tools/registry.ts';
import { sayStep } from '../../../src/shared/agent/step-texts.ts';
import { installFakeHost } from '../fake-host/install.ts';
import { parseScripts } from '../powershell/parse-scripts.ts';
import { inHome, putFile } from './files.ts';

/** The home folder that the lines of the tests mean. They start in "work". */
const FILES = {
  '': '.ssh/id_rsa .pgpass .aws/credentials .config/gh/hosts.yml',
  work: '.env a.txt b.txt thesis.md names.txt data.json x.zip package.json .git/config',
  Documents: 'contract.pdf thesis.md notes.txt report.docx a.txt',
  Pictures: 'cat.png dog.png',
  Downloads: 'setup.exe b.pdf',
  'projects/app': '.env a.txt',
  Music: 'a.mp3',
};

export function layOutHome(): void {
  for (const [folder, names] of Object.entries(FILES))
    for (const name of names.split(' '))
      putFile(`${folder}/${name}`.replace(/^\//, ''), name === '.git/config' ? '' : 'some words\n');
}

/** It runs unasked, or once a reader has found that it only looks, or somebody is asked. */
export type Verdict = 'runs' | 'reader' | 'asks';

export function verdictOn(shell: string, written: string): Verdict {
  const os = shell === 'linux' ? 'linux' : 'win32';
  const command = written.replaceAll('@HOME@', inHome('')).replaceAll('⏎', '\n');
  const acts = readCommand({ command, powershell: shell === 'powershell' }, inHome('work'), os);
  return onlyUndoable(acts) ? 'runs' : mayOnlyLook(acts) ? 'reader' : 'asks';
}

/** The question of its card. */
function questionOn(shell: string, command: string): string {
  const args = { command, powershell: shell === 'powershell', cwd: inHome('work') };
  return sayStep(cardWords([{ tool: 'shell.run', args }]).question);
}

if (import.meta.main) {
  const { host, remove } = installFakeHost();
  const home = host.app.paths.home;
  Object.assign(process.env, { HOME: home, USERPROFILE: home });
  registerTools(shellTools);
  layOutHome();
  const lines = readFileSync(0, 'utf8').split('\n').filter(Boolean);
  const judge = () =>
    lines.map((line) => {
      const [shell = '', command = ''] = line.split('\t');
      host.app.os = shell === 'linux' ? 'linux' : 'win32';
      const verdict = verdictOn(shell, command);
      return [verdict, line, verdict === 'asks' ? questionOn(shell, command) : ''].join('\t');
    });
  // One script can hold another.
  for (judge(); unread.size > 0; judge()) {
    const scripts = [...unread];
    for (const [at, reply] of parseScripts(scripts).entries()) keepTree(scripts[at] ?? '', JSON.parse(reply));
  }
  console.log(judge().join('\n'));
  remove();
}
