// What is started by a program that only starts another one, or hands a line to a shell.
import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { type Call, isTold } from '../words.ts';

/** They start the program that follows, after a number at most. */
const STARTS_NEXT = /^(?:command|env|nice|nohup|time|timeout)$/;

/** The program behind another one, or the module that Python is told to run by its name. */
export function startedBy({ name, words, place, shell }: Call): Pick<Call, 'name' | 'words'> | null {
  if (shell === 'posix' && STARTS_NEXT.test(name)) {
    const [program, ...others] = words.slice(/^\d+[smhd]?$/.test(words[0]?.text ?? '') ? 1 : 0);
    return program && isTold(program) && !/^-|=/.test(program.text)
      ? { name: program.text, words: others }
      : null;
  }
  const [first, module, ...given] = words;
  const isModule =
    /^(?:python3?|py)$/.test(name) &&
    first?.text === '-m' &&
    /^(?:pip|pytest|unittest|ruff|black|mypy)$/.test(module?.text ?? '');
  // A file of that name in the folder would run in its place, and only a task of the project may be its own.
  const isShadowed = module?.text === 'pip' && existsSync(join(place.folder, 'pip.py'));
  return isModule && module && !isShadowed ? { name: module.text, words: given } : null;
}

const POWERSHELL_SWITCH =
  /^-(?:noprofile|nop|noninteractive|nologo|executionpolicy|ep)$|^(?:bypass|unrestricted|remotesigned)$/i;

/** The line that is handed to a shell: `bash -c "…"`, `cmd /c …`, `powershell -Command …`. Null where it cannot be told. */
export function innerLine({ name, words, shell }: Call): [Call['shell'], string] | null {
  if (!words.every(isTold)) return null;
  const texts = words.map(({ text }) => text);
  // On Windows it works in folders of other names.
  if (/^(?:ba|da|z)?sh$/.test(name) && shell === 'posix')
    return /^-[elu]*c$/.test(texts[0] ?? '') && texts.length === 2 ? ['posix', texts[1] ?? ''] : null;
  if (name === 'cmd') {
    const start = texts.findIndex((text) => !/^\/[dsq]$/i.test(text));
    return /^\/[ck]$/i.test(texts[start] ?? '') ? ['prompt', texts.slice(start + 1).join(' ')] : null;
  }
  if (!/^(?:powershell|pwsh)$/.test(name)) return null;
  const start = texts.findIndex((text) => !POWERSHELL_SWITCH.test(text));
  if (/^-e(?:c|nc\w*)?$/i.test(texts[start] ?? '') && texts.length === start + 2)
    return ['powershell', Buffer.from(texts[start + 1] ?? '', 'base64').toString('utf16le')];
  const isNamed = /^-c(?:ommand)?$/i.test(texts[start] ?? '');
  const line = texts.slice(isNamed ? start + 1 : start);
  // Without a name, PowerShell 7 takes it for the name of a script.
  const isLine =
    start >= 0 &&
    line.length > 0 &&
    !line[0]?.startsWith('-') &&
    (isNamed || name === 'powershell') &&
    !/\.ps1$/i.test(line[0] ?? '');
  return isLine ? ['powershell', line.join(' ')] : null;
}
