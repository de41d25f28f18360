// Who is signed in, and which drives they have plugged in. Asked when a run starts, since a stick comes and goes.
import { readFile } from 'node:fs/promises';
import { userInfo } from 'node:os';
import { posix } from 'node:path';
import { asRecord, asString } from '../../../shared/basics/records.ts';
import { query } from '../win32/helper.ts';
import { readList } from '../win32/replies.ts';
import { isLinux, isWindows } from './os.ts';

interface Drive {
  path: string;
  label: string;
  removable: boolean;
}

export interface Owner {
  /** Their full name where the system has it, and else the name that they sign in with. */
  name: string;
  /** Without the one that the system lies on. */
  drives: Drive[];
}

/** Where Linux desktops mount what is plugged in, by the name of the user and of the drive. */
const PLUGGED_IN = /^(?:\/run)?\/media\/[^/]+\/[^/]+$/;

function signInName(): string {
  try {
    return userInfo().username;
  } catch {
    // The system has no entry for them.
    return '';
  }
}

/** Of lines such as "/dev/sdb1 /media/nora/My\040films vfat rw 0 0". */
export function drivesInMounts(mounts: string): Drive[] {
  return mounts
    .split('\n')
    .map((line) => line.split(' ')[1] ?? '')
    .map((path) => path.replace(/\\([0-7]{3})/g, (_, code: string) => String.fromCharCode(parseInt(code, 8))))
    .filter((path) => PLUGGED_IN.test(path))
    .map((path) => ({ path, label: posix.basename(path), removable: true }));
}

export async function readOwner(): Promise<Owner> {
  if (isWindows()) {
    const reply = asRecord(await query('owner'));
    const drives = readList(reply.drives)
      .map(asRecord)
      .map(({ path, label, removable }) => ({
        path: asString(path),
        label: asString(label),
        removable: removable === true,
      }));
    return { name: asString(reply.user) || signInName(), drives };
  }
  const mounts = isLinux() ? await readFile('/proc/self/mounts', 'utf8').catch(() => '') : '';
  return { name: signInName(), drives: drivesInMounts(mounts) };
}

/** Names and labels are in quotes: whoever formatted a stick chose its label. */
export function ownerLine({ name, drives }: Owner): string {
  const named = drives.map(({ path, label, removable }) => {
    const kind = removable ? 'removable' : 'disk';
    return `${path} (${label ? `${kind}, ${JSON.stringify(label)}` : kind})`;
  });
  return [
    name && `They are signed in as ${JSON.stringify(name)}.`,
    named.length > 0 && `Other drives: ${named.join(', ')}.`,
  ]
    .filter(Boolean)
    .join(' ');
}
