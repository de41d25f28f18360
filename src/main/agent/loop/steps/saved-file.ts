// A file is saved once it lies where the person finds it. What a run puts among the temporary files only helps it on its way.
import { dirname, relative } from 'node:path';
import { platform } from '../../../../platform/current.ts';
import { isInside } from '../../../core/files/inside-folder.ts';
import type { RunSession } from '../session.ts';

/** Not on the way to a file, such as a picture that came with the request. */
const SPEAKS_OF_TEMPORARY = /\b(?:te?mp|temporary)\b(?![\\/]\S*\.\w)/i;

/** Systems and programs have several such folders, and all are named so. Where the home folder itself lies says nothing. */
function isAmongTemporary(path: string): boolean {
  const { home } = platform().app.paths;
  const folders = dirname(isInside(home, path) ? relative(home, path) : path).split(/[\\/]/);
  return folders.some((name) => /^te?mp$/i.test(name));
}

/** Windows takes a path in any case, and with either slash. */
const alike = (text: string) => text.replaceAll('\\', '/').toLowerCase();

/** What a file at that place proves. One that the request asks to have there is saved. */
export function provedByFile({ asked }: Pick<RunSession, 'asked'>, path: string): 'file' | null {
  const isWanted = SPEAKS_OF_TEMPORARY.test(asked) || alike(asked).includes(alike(path));
  return isWanted || !isAmongTemporary(path) ? 'file' : null;
}
