// The apps that were started a moment ago, whose windows may still be on their way.
import { setKeepingLast } from '../../../../shared/basics/bounded-map.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { matchesProcess } from './names.ts';

const JUST_LAUNCHED_MS = 30 * SECOND_MS;
const MAX_REMEMBERED = 32;

interface Launch {
  processHint: string;
  at: number;
}

const recentLaunches = new Map<string, Launch>();

const launchKey = (name: string) => name.trim().toLowerCase();

export function noteLaunch(name: string, processHint: string): void {
  setKeepingLast(recentLaunches, launchKey(name), { processHint, at: Date.now() }, MAX_REMEMBERED);
}

export function justLaunched(name: string, processHint: string): Launch | null {
  for (const [key, launch] of recentLaunches) {
    if (Date.now() - launch.at > JUST_LAUNCHED_MS) continue;
    if (key === launchKey(name) || matchesProcess(launch.processHint, processHint)) return launch;
  }
  return null;
}
