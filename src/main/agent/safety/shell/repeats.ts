// Whether a yes to a command also holds for the next time, as for the tests of a project that is being mended, or for the next
// picture of a folder.
import { toText, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { realPath, resolvePath } from '../../../core/files/resolve-path.ts';
import { mustAskAnyway } from '../always-ask.ts';
import { readCall, shellCall, shellCallReadsOnly } from './command.ts';
import { effectPlace } from './effect-place.ts';

/** Any shell reads such a command alike. */
const ONLY_WORDS = /^[\w ./:*-]+$/;
const HANDS_OVER =
  /\b(?:push|upload|publish|deploy|release|send|delete|install|ssh|scp|sftp|rsync|mail\w*|lpr?|print)\b|@/i;

const GOES_TO = /^cd\s+(?:\/d\s+)?("[^"]+"|'[^']+'|[^\s;&|]+)\s*&&\s*([^]+)$/i;

const WORD = /"[^"]*"|'[^']*'|[^\s"']+/g;
/** The name of a picture, a sound, a film or a document. What is written as plain text could be another script. */
const FILE_NAME =
  /[^"'/\\]+(?=\.(?:jpe?g|png|gif|webp|heic|tiff?|mp3|wav|flac|m4a|ogg|mp4|mov|mkv|avi|webm|pdf|docx?|odt|xlsx?|pptx?)["']?$)/i;

/** With "photos/*.jpg" for any picture in that folder. */
const withAnyFile = (program: string) =>
  program.replace(WORD, (word) => (/[$`%(]|^-/.test(word) ? word : word.replace(FILE_NAME, '*')));

/** `cd shop && npm test` runs `npm test` in that folder. */
function placed(command: string, cwd: string): { command: string; folder: string } {
  const [, into = '', rest = command] = GOES_TO.exec(command) ?? [];
  const folder = into ? effectPlace(into.replace(/^(["'])(.*)\1$/, '$2'), cwd) : cwd;
  return folder === null ? { command, folder: cwd } : { command: rest, folder };
}

/** Without what only chooses the part of its output that is shown: `npm test 2>&1 | tail -20` runs `npm test`. */
function withoutFilters(command: string, args: UnknownRecord): string {
  const [program = '', ...filters] = command.replace(/ 2>&1(?= *(?:\||$))/g, '').split('|');
  const onlyShows =
    filters.length === 0 || shellCallReadsOnly({ ...args, command: `echo 1 |${filters.join('|')}` });
  return onlyShows ? program.trim() : command;
}

/**
 * The command and its folder, by which it is known again, with any file of its kind in place of the ones that it names. Null
 * where nobody can tell that it does the same each time: only a task of the project does, a script, and what is made of a
 * picture, a sound, a film or a document.
 */
export function repeatKey(args: UnknownRecord): string | null {
  const { command: written, powershell } = shellCall(args);
  const { command, folder } = placed(written, resolvePath(toText(args.cwd)));
  const told = withoutFilters(command, args);
  const program = withAnyFile(told);
  const isSame = readCall(args).every(
    (act) => act.kind === 'project' || (act.kind === 'unknown' && (act.path || program !== told)),
  );
  const doesMore = !isSame || HANDS_OVER.test(command) || mustAskAnyway(command);
  if (!command || doesMore) return null;
  const isSameInBoth = ONLY_WORDS.test(program);
  return JSON.stringify([program, powershell && !isSameInBoth, realPath(folder)]);
}
