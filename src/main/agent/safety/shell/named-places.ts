// What keeps a reading command from being a plain read: it names a file that holds keys, or another computer.
import { globSync, readdirSync } from 'node:fs';
import { resolve } from 'node:path';
import { holdsSecrets } from '../../../core/files/guard.ts';
import { homeFolder } from '../../../core/files/known-folders.ts';
import type { ShellWord } from './changing-arguments.ts';

const OTHER_COMPUTER = /^(?:\\\\|\/\/)[^\\/]|:\/\/|^[/\\]dev[/\\](?:tcp|udp)[/\\]/i;
const PATTERN = /[*?[]/;
const VARIABLE = /\$env:(\w+)|%(\w+)%|\$\{?(\w+)\}?/gi;
/** Alone, a dollar stands for what a bracket gives. */
const STILL_UNKNOWN = /\$\w|^\$$|%\w+%/;
/** Nobody could tell what is among more files than these. */
const MANY_FILES = 500;

/** They print what is in the files that they are given. */
const PRINTS_FILES =
  /^(?:cat|head|tail|[ef]?grep|sort|uniq|cut|wc|file|date|type|more|findstr|gc|get-content|sls|select-string|import-\w+)$/;
const SEARCHER = /^(?:[ef]?grep|findstr)$/;
const SEARCHES_FOLDERS = /^-(?!-)[a-z]*[rR]|^--(?:dereference-)?rec|^\/s$/i;

function valueOf(name: string): string | undefined {
  return /^home$/i.test(name) ? homeFolder() : process.env[name];
}

function withVariables(text: string): string {
  return text
    .replace(/^~(?=$|[\\/])/, homeFolder)
    .replace(
      VARIABLE,
      (written, inPowerShell?: string, inCmd?: string, inPosix?: string) =>
        valueOf(inPowerShell ?? inCmd ?? inPosix ?? '') ?? written,
    );
}

/** Merely going there makes Windows sign in to that computer. */
export function isElsewhere(place: string): boolean {
  return OTHER_COMPUTER.test(place);
}

/** The whole word, and what an option, a redirect or a revision may hold: "--file=x", "-fx", "/g:x", "<x", "HEAD:x". */
function placesIn(word: string): string[] {
  const parts = [/^-[^-](.+)$/, /=(.+)$/, /^<(.+)$/, /^[^\\/:]{2,}:(.+)$/, /^\/\w+:(.+)$/].map(
    (part) => part.exec(word)?.[1] ?? '',
  );
  return [word, ...parts].filter(Boolean);
}

function namesSecrets(place: string, folder: string): boolean {
  if (!PATTERN.test(place)) return holdsSecrets(resolve(folder, place));
  try {
    const files = globSync(place, { cwd: folder });
    return files.length > MANY_FILES || files.some((name) => holdsSecrets(resolve(folder, name)));
  } catch {
    return true;
  }
}

/** A search prints from every file below a folder. Only the first level is looked at. */
function searchesSecrets(place: string, folder: string): boolean {
  const root = resolve(folder, place);
  try {
    return readdirSync(root).some((name) => holdsSecrets(resolve(root, name)));
  } catch {
    return false;
  }
}

/** `folder` is where the command runs, or null when that cannot be told. */
export function staysPlain(command: string, words: readonly ShellWord[], folder: string | null): boolean {
  if (/^(?:echo|printf)$/.test(command)) return true;
  if (folder === null) return false;
  const prints = PRINTS_FILES.test(command);
  const texts = words.map(({ text }) => withVariables(text));
  if (prints && texts.some((text) => STILL_UNKNOWN.test(text))) return false;
  const places = texts.flatMap(placesIn);
  if (places.some((place) => isElsewhere(place) || namesSecrets(place, folder))) return false;
  return (
    !SEARCHER.test(command) || !searchedFolders(texts, folder).some((root) => searchesSecrets(root, folder))
  );
}

/** What a search goes through with all that lies below: its operands after the pattern, else where it runs. */
function searchedFolders(texts: readonly string[], folder: string): string[] {
  if (!texts.some((text) => SEARCHES_FOLDERS.test(text))) return [];
  const [, ...roots] = texts.filter((text) => !/^[-/]\w/.test(text) || text.includes('/', 1));
  return roots.length > 0 ? roots : [folder];
}

/** Where the next command of the line runs. */
export function folderAfter(
  command: string,
  words: readonly ShellWord[],
  folder: string | null,
): string | null {
  if (!/^(?:cd|chdir|set-location|sl|pushd)$/.test(command)) return folder;
  const target = withVariables(words.findLast(({ text }) => !/^[-/]\w$/.test(text))?.text ?? homeFolder());
  if (/^-|[*?[]/.test(target) || STILL_UNKNOWN.test(target)) return null;
  return folder && resolve(folder, target);
}
