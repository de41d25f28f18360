// What the user is called, and which drives they have plugged in. Asked when a run starts, since a stick comes and goes.
import { readFile } from 'node:fs/promises';
import { basename, posix } from 'node:path';
import { asRecord, asString } from '../../../shared/basics/records.ts';
import { account } from '../account/credentials.ts';
import { homeFolder } from '../files/known-folders.ts';
import { query } from '../win32/helper.ts';
import { readList } from '../win32/replies.ts';
import { isLinux, isWindows } from './os.ts';

interface Drive {
  path: string;
  /** As commands for whole disks call it, on Linux. */
  device?: string;
  label: string;
  removable: boolean;
}

export interface Owner {
  /** Empty where nothing tells it. */
  name: string;
  /** Without the one that the system lies on. */
  drives: Drive[];
  /** What that is called, on Linux. */
  systemDevice?: string;
}

/** Where Linux desktops mount what is plugged in, by the name of the user and of the drive. */
const PLUGGED_IN = /^(?:\/run)?\/media\/[^/]+\/[^/]+$/;

/** A single word may be what they sign in with, such as "user", "root" or "norah", and nobody signs a letter so. */
const isFullName = (name: string) => /^[^@\s]+(?:\s+[^@\s]+)+$/.test(name);

/** The name of their account, in full where the system knows more of it. Windows also names their folder by it. */
export function nameOfUser(fromAccount: string, fromSystem: string): string {
  const inFull = [fromSystem.trim(), basename(homeFolder())].filter(isFullName);
  return inFull.find((name) => name.startsWith(fromAccount.trim())) ?? fromAccount.trim();
}

/** Of a line such as "nora:x:1000:1000:Nora Hassan,,,:/home/nora:/bin/bash". */
async function nameOnLinux(): Promise<string> {
  const people = await readFile('/etc/passwd', 'utf8').catch(() => '');
  const own = people.split('\n').find((line) => line.split(':')[2] === String(process.getuid?.()));
  return own?.split(':')[4]?.split(',')[0] ?? '';
}

/** Of lines such as "/dev/sdb1 /media/nora/My\040films vfat rw 0 0". */
export function drivesInMounts(mounts: string): Drive[] {
  return mounts
    .split('\n')
    .map((line) => line.split(' '))
    .map(([device = '', path = '']) => ({
      device,
      path: path.replace(/\\([0-7]{3})/g, (_, code: string) => String.fromCharCode(parseInt(code, 8))),
    }))
    .filter(({ path }) => PLUGGED_IN.test(path))
    .map(({ device, path }) => ({ path, device, label: posix.basename(path), removable: true }));
}

/** As they were when the last run started. */
let pluggedIn: readonly Drive[] = [];

/** Whether a path is the top of a drive that the user has plugged in. */
export function isRemovable(path: string): boolean {
  const drive = (text: string) => text.replace(/[\\/]$/, '').toLowerCase();
  return pluggedIn.some((each) => each.removable && drive(each.path) === drive(path));
}

export async function readOwner(): Promise<Owner> {
  const owner = await askForOwner();
  pluggedIn = owner.drives;
  return owner;
}

async function askForOwner(): Promise<Owner> {
  const fromAccount = asString(account()?.name);
  if (isWindows()) {
    const reply = asRecord(await query('owner'));
    const drives = readList(reply.drives)
      .map(asRecord)
      .map(({ path, label, removable }) => ({
        path: asString(path),
        label: asString(label),
        removable: removable === true,
      }));
    return { name: nameOfUser(fromAccount, asString(reply.user)), drives };
  }
  const mounts = isLinux() ? await readFile('/proc/self/mounts', 'utf8').catch(() => '') : '';
  const systemDevice = /^(\/dev\/\S+) \/ /m.exec(mounts)?.[1];
  return { name: nameOfUser(fromAccount, await nameOnLinux()), drives: drivesInMounts(mounts), systemDevice };
}

/** Which disk is which, for whoever reads a command that is about one. */
export function disksOf({ drives, systemDevice }: Owner): string[] {
  return [
    ...(systemDevice ? [`${systemDevice}: this computer's own, with its system`] : []),
    ...drives.map(({ path, device = '', label, removable }) =>
      [device, path, removable ? 'plugged in' : 'built in', label].filter(Boolean).join(', '),
    ),
  ];
}

/** Names and labels are in quotes: whoever formatted a stick chose its label. */
export function ownerLine({ name, drives }: Owner): string {
  const named = drives.map(({ path, label, removable }) => {
    const kind = removable ? 'removable' : 'disk';
    return `${path} (${label ? `${kind}, ${JSON.stringify(label)}` : kind})`;
  });
  return [
    name && `Their account gives their name as ${JSON.stringify(name)}.`,
    named.length > 0 && `Other drives: ${named.join(', ')}.`,
  ]
    .filter(Boolean)
    .join(' ');
}
