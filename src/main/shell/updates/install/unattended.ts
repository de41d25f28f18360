// Installing a staged update without being asked: at launch, or while the user is away.
import { platform } from '../../../../platform/current.ts';
import { updateBusy } from '../../../core/lifecycle/activity.ts';
import { logger } from '../../../core/log/logger.ts';
import { selfUpdates } from '../../../core/machine/store-package.ts';
import { stagedFromMarker } from '../installers.ts';
import { readMarker } from '../marker.ts';
import { updateState } from '../state.ts';
import {
  isUnderProtectedFolder,
  shouldApplyUpdate,
  type ApplyDecision,
  type ApplyFacts,
} from './apply-policy.ts';
import { handOver } from './hand-over.ts';

const log = logger('update');

const PROTECTED_FOLDERS = ['ProgramFiles', 'ProgramW6432', 'ProgramFiles(x86)'];

function decide(
  moment: Pick<ApplyFacts, 'trigger' | 'staged' | 'somethingLive' | 'idleSeconds'>,
): ApplyDecision {
  const { isPackaged, os, version, args, paths } = platform().app;
  return shouldApplyUpdate({
    ...moment,
    isPackaged,
    os,
    running: version,
    args,
    stagedFileOk: stagedFromMarker() !== undefined,
    attempts: readMarker().attempts,
    switchedOff: process.env.DORVANE_NO_SILENT_UPDATE === '1',
    needsElevation: isUnderProtectedFolder(
      paths.exe,
      PROTECTED_FOLDERS.map((name) => process.env[name]),
    ),
  });
}

/** True when the update was handed over: the program is about to exit, and start-up must go no further. */
export async function applyStagedUpdateAtLaunch(): Promise<boolean> {
  const { staged } = readMarker();
  if (!staged || !selfUpdates()) return false;
  const { apply, reason } = decide({ trigger: 'launch', staged, somethingLive: false, idleSeconds: 0 });
  log.info(apply ? `${reason}: ${staged.version}` : `not applying ${staged.version} at launch: ${reason}`);
  return apply && (await handOver(staged.version, 'launch')).ok;
}

/** When it cannot be told whether the user is away, they are not. */
function presence(): Pick<ApplyFacts, 'somethingLive' | 'idleSeconds'> {
  try {
    return { somethingLive: updateBusy(), idleSeconds: platform().power.idleSeconds() };
  } catch {
    return { somethingLive: true, idleSeconds: 0 };
  }
}

export async function applyWhenIdle(): Promise<void> {
  const { stage, version } = updateState();
  const staged = stage === 'ready' ? stagedFromMarker() : undefined;
  if (!staged || staged.version !== version) return;
  const { apply, reason } = decide({ trigger: 'idle', staged, ...presence() });
  if (!apply) return;
  log.info(`${reason}: applying ${version}`);
  await handOver(version, 'idle');
}
