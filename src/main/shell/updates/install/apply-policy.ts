// When a staged update may be installed without the user asking for it. Pure.
import type { StagedRecord } from '../marker.ts';
import { isNewer, isVersion } from '../versions.ts';

const MAX_SILENT_ATTEMPTS = 2;
const IDLE_SECONDS = 300;

export interface ApplyFacts {
  trigger: 'launch' | 'idle';
  isPackaged: boolean;
  os: string;
  running: string;
  staged: StagedRecord | undefined;
  /** On disk, with the recorded size. */
  stagedFileOk: boolean;
  attempts: Record<string, number> | undefined;
  args: readonly string[];
  somethingLive: boolean;
  idleSeconds: number;
  switchedOff: boolean;
  needsElevation: boolean;
}

export interface ApplyDecision {
  apply: boolean;
  reason: string;
}

/** The first rule that matches decides. */
export function shouldApplyUpdate(facts: ApplyFacts): ApplyDecision {
  const no = (reason: string) => ({ apply: false, reason });
  const { staged } = facts;
  if (facts.switchedOff) return no('silent updates are switched off');
  if (!facts.isPackaged) return no('not a packaged build');
  if (facts.os !== 'win32') return no('the installer is Windows-only');
  if (!staged) return no('nothing is staged');
  if (!isVersion(staged.version)) return no('the staged version is not a version');
  if (!isNewer(staged.version, facts.running)) return no('the staged build is not newer');
  if (!facts.stagedFileOk) return no('the staged installer is missing or the wrong size');
  if (staged.source !== 'feed')
    return no('a build from a folder is installed on the click, never on its own');
  if (facts.args.includes('--update-failed')) return no('the last attempt just failed');
  const failures = facts.attempts?.[staged.version] ?? 0;
  if (failures >= MAX_SILENT_ATTEMPTS)
    return no(`${staged.version} failed ${failures} times; it waits for Install now`);
  if (facts.trigger === 'launch') return { apply: true, reason: 'a staged update is applied at launch' };
  if (facts.needsElevation)
    return no('the install needs an administrator prompt; it waits for the next launch');
  if (facts.somethingLive) return no('something is live');
  if (facts.idleSeconds < IDLE_SECONDS) return no('the user is at the machine');
  return { apply: true, reason: `idle for ${Math.round(facts.idleSeconds)}s with nothing live` };
}

export function isUnderProtectedFolder(path: string, folders: readonly (string | undefined)[]): boolean {
  const plain = (text: string) => text.replaceAll('/', '\\').replace(/\\+$/, '').toLowerCase();
  return folders.some((folder) => folder && plain(path).startsWith(`${plain(folder)}\\`));
}
