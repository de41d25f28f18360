// A file is saved once it lies where the person finds it. What a run puts among the temporary files only helps it on its way.
import { basename } from 'node:path';
import { platform } from '../../../../platform/current.ts';
import { isInside } from '../../../core/files/inside-folder.ts';
import type { RunSession } from '../session.ts';

const SPEAKS_OF_TEMPORARY = /\b(?:te?mp|temporary)\b/i;

function isAmongTemporary(path: string): boolean {
  const { temp, home } = platform().app.paths;
  return isInside(temp, path) && !(isInside(temp, home) && isInside(home, path));
}

/** What a file at that place proves. One that the request asks to have there is saved. */
export function provedByFile({ asked }: RunSession, path: string): 'file' | null {
  const isWanted = SPEAKS_OF_TEMPORARY.test(asked) || asked.includes(basename(path));
  return isWanted || !isAmongTemporary(path) ? 'file' : null;
}
