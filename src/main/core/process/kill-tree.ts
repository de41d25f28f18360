// Ends a process together with everything it started.
import { spawn, spawnSync, type ChildProcess } from 'node:child_process';
import { readdirSync, readFileSync } from 'node:fs';
import { orElse } from '../../../shared/basics/attempt.ts';
import { newId } from '../../../shared/basics/ids.ts';
import { Slot } from '../../../shared/basics/slot.ts';

/** A tree that forks while it is being frozen is looked at again, but not for ever. */
const MAX_FREEZE_PASSES = 10;
const LAST_KILL_MS = 3000;

/**
 * Windows: the ids of the other programs that carry the same mark as this one. `taskkill` does not find those whose parent
 * has ended.
 */
export const sameMark = new Slot<(pid: number) => Promise<number[]>>('sameMark');

/** A variable that all that a program starts inherits from it. */
export function treeMark(): { DORVANE_TREE: string } {
  return { DORVANE_TREE: newId('tree') };
}

interface ProcessRow {
  pid: number;
  parent: number;
  session: number;
}

function treeKillArgs(...pids: number[]): string[] {
  return [...pids.flatMap((pid) => ['/PID', String(pid)]), '/T', '/F'];
}

/** The id of a child that has already ended may belong to another program by now. */
function livePid({ pid, exitCode, signalCode }: ChildProcess): number | undefined {
  return exitCode === null && signalCode === null ? pid : undefined;
}

/** Kills a child and its descendants, falling back to the child alone. Never rejects. */
export async function killTree(child: ChildProcess | null | undefined): Promise<void> {
  const pid = child && livePid(child);
  if (pid && !(await killPid(pid))) child.kill('SIGKILL');
}

/**
 * For our own exit. Windows ends our children with us, taskkill among them, but not what those have started, which
 * nothing would find any more.
 */
export function killTreesNow(children: Iterable<ChildProcess>): void {
  const pids = [...children].flatMap((child) => livePid(child) ?? []);
  if (process.platform !== 'win32') for (const pid of pids) killPosixTree(pid);
  else if (pids.length > 0)
    spawnSync('taskkill', treeKillArgs(...pids), {
      windowsHide: true,
      stdio: 'ignore',
      timeout: LAST_KILL_MS,
    });
}

/** Kills the process with that id and its descendants; false when it could not be reached. Never rejects. */
export function killPid(pid: number): Promise<boolean> {
  // To the system, 0 and negative ids mean whole groups, our own among them.
  if (!Number.isInteger(pid) || pid <= 1) return Promise.resolve(false);
  return process.platform === 'win32' ? killWindowsTree(pid) : Promise.resolve(killPosixTree(pid));
}

async function killWindowsTree(root: number): Promise<boolean> {
  const marked = (await sameMark.current?.(root)) ?? [];
  const reached = await taskkill(root);
  if (marked.length > 0) await taskkill(...marked);
  return reached;
}

function taskkill(...pids: number[]): Promise<boolean> {
  return new Promise((resolve) => {
    try {
      spawn('taskkill', treeKillArgs(...pids), { windowsHide: true, stdio: 'ignore' })
        .on('error', () => resolve(false))
        .on('exit', (code) => resolve(code === 0));
    } catch {
      resolve(false);
    }
  });
}

/** The tree is frozen before it is killed: a dying parent hands its children to init, where they cannot be found. */
function killPosixTree(root: number): boolean {
  if (!send(root, 'SIGSTOP')) return false;
  send(-root, 'SIGSTOP');
  const tree = new Set([root]);
  for (let pass = 0; pass < MAX_FREEZE_PASSES; pass++) {
    const known = tree.size;
    for (const { pid, parent, session } of processTable()) {
      if (tree.has(pid) || !(tree.has(parent) || tree.has(session))) continue;
      send(pid, 'SIGSTOP');
      tree.add(pid);
    }
    if (tree.size === known) break;
  }
  send(-root, 'SIGKILL');
  for (const pid of tree) send(pid, 'SIGKILL');
  return true;
}

function send(pid: number, signal: NodeJS.Signals): boolean {
  return orElse(() => process.kill(pid, signal), false);
}

/** Empty where there is no /proc; the process group is then all that can be reached. */
function processTable(): ProcessRow[] {
  try {
    return readdirSync('/proc')
      .filter((name) => /^\d+$/.test(name))
      .flatMap(readRow);
  } catch {
    return [];
  }
}

function readRow(pid: string): ProcessRow[] {
  try {
    // "pid (name) state parent group session ...", where the name may hold anything.
    const stat = readFileSync(`/proc/${pid}/stat`, 'latin1');
    const [, parent, , session] = stat.slice(stat.lastIndexOf(')') + 2).split(' ');
    return [{ pid: Number(pid), parent: Number(parent), session: Number(session) }];
  } catch {
    return [];
  }
}
