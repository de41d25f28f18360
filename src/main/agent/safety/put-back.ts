// Tells a copy that puts a file back as it was: the program itself kept that version, and keeps today's before the copy.
import { parse } from 'node:path';
import { backupFolder } from '../../core/files/backup-folder.ts';
import { refuseChange } from '../../core/files/guard.ts';
import { isInside } from '../../core/files/inside-folder.ts';
import { realPath } from '../../core/files/resolve-path.ts';
import type { FileChange } from '../../../shared/agent/tool-facts.ts';
import { hasWayBack } from './way-back.ts';

/** The time at which a version was kept stands behind its name: "list.140233.txt". */
const KEPT_NAME = /^(.+)\.\d{6}(?: \(\d+\))?$/;

export function putsBack({ action, path, from }: FileChange): boolean {
  if (action !== 'write' || !from || !isInside(realPath(backupFolder()), realPath(from))) return false;
  const [file, kept] = [parse(path), parse(from)];
  const isSameFile = KEPT_NAME.exec(kept.name)?.[1] === file.name && kept.ext === file.ext;
  return isSameFile && hasWayBack({ action, path }, () => true) && !refuseChange(path);
}
