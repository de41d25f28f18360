// What a process and all that it started are using, as Linux counts it.
import { readdirSync, readFileSync } from 'node:fs';

const TICKS_PER_SECOND = 100;
const KB_PER_MB = 1024;
/** In /proc/PID/stat, counted from the field after the program's name. */
const FIELD = { parent: 1, firstTime: 11, ownTimes: 2, withEndedChildren: 4 };

export interface ProcessUse {
  ownSeconds: number;
  allSeconds: number;
  ownResidentMb: number;
  /** A page that several processes share is counted once. */
  allResidentMb: number;
}

function read(pid: number, name: string): string {
  try {
    return readFileSync(`/proc/${pid}/${name}`, 'latin1');
  } catch {
    // It has just ended.
    return '';
  }
}

function statFields(pid: number): number[] {
  const stat = read(pid, 'stat');
  return stat
    .slice(stat.lastIndexOf(') ') + 2)
    .split(' ')
    .map(Number);
}

function sum(values: number[]): number {
  return values.reduce((total, value) => total + value, 0);
}

function seconds(pid: number, times: number): number {
  return sum(statFields(pid).slice(FIELD.firstTime, FIELD.firstTime + times)) / TICKS_PER_SECOND;
}

function megabytes(pid: number, measure: 'Rss' | 'Pss'): number {
  const found = new RegExp(`^${measure}: +(\\d+)`, 'm').exec(read(pid, 'smaps_rollup'));
  return Number(found?.[1] ?? 0) / KB_PER_MB;
}

function familyOf(root: number): number[] {
  const pids = readdirSync('/proc').map(Number).filter(Number.isInteger);
  const children = Map.groupBy(pids, (pid) => statFields(pid)[FIELD.parent]);
  const withDescendants = (pid: number): number[] => [
    pid,
    ...(children.get(pid) ?? []).flatMap(withDescendants),
  ];
  return withDescendants(root);
}

export function processUse(root: number): ProcessUse {
  const family = familyOf(root);
  return {
    ownSeconds: seconds(root, FIELD.ownTimes),
    allSeconds: sum(family.map((pid) => seconds(pid, FIELD.withEndedChildren))),
    ownResidentMb: megabytes(root, 'Rss'),
    allResidentMb: sum(family.map((pid) => megabytes(pid, 'Pss'))),
  };
}
