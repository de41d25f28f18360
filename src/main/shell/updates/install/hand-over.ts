// Hands a staged installer to the watcher, which runs it once this process has exited.
import fs from 'node:fs';
import { platform } from '../../../../platform/current.ts';
import { SECOND_MS, sleep } from '../../../../shared/basics/time.ts';
import { said } from '../../../../shared/language/said.ts';
import type { UpdateOutcome } from '../../../../shared/updates/update-state.ts';
import { logger } from '../../../core/log/logger.ts';
import { killPid } from '../../../core/process/kill-tree.ts';
import { startLastingPowerShell } from '../../../core/process/lasting-powershell.ts';
import { powerShellFileText, powershellFileArgs } from '../../../core/process/powershell.ts';
import { writeFileAtomic } from '../../../core/store/atomic-file.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { rollbackInstaller, stagedPath } from '../installers.ts';
import { changeMarker, markerPath, type InstallHow } from '../marker.ts';
import { publish, updateState } from '../state.ts';
import { launchSignal } from './launch-signal.ts';
import { watcherScript } from './watcher-script.ts';

const log = logger('update');

const WATCHER_START_MS = 30 * SECOND_MS;
const LOOK_EVERY_MS = 50;
const EXIT_AT_LAUNCH_MS = 300;
const QUIT_AFTER_MS = 1200;

let startingWatcher: Promise<UpdateOutcome> | undefined;

export function resultPath(): string {
  return dataPath('update-result.json');
}

/** The program must not go before that: on some computers PowerShell starts, and is then not allowed to run a script. */
async function watcherRuns(): Promise<boolean> {
  const until = Date.now() + WATCHER_START_MS;
  while (!fs.existsSync(resultPath()) && Date.now() < until) await sleep(LOOK_EVERY_MS);
  return fs.existsSync(resultPath());
}

async function startWatcher(version: string): Promise<void> {
  const { paths, version: running } = platform().app;
  fs.rmSync(resultPath(), { force: true });
  const script = watcherScript({
    pid: process.pid,
    installer: stagedPath(version),
    exe: paths.exe,
    version,
    rollback: rollbackInstaller(running),
    markerPath: markerPath(),
    resultPath: resultPath(),
    signal: launchSignal(version),
  });
  const file = dataPath('updates', 'install.ps1');
  writeFileAtomic(file, powerShellFileText(script));
  // Not in the program's own folder, which the installer could then not replace.
  const pid = await startLastingPowerShell(powershellFileArgs(file), { cwd: dataPath() });
  if (!(await watcherRuns())) {
    // However late it begins, it may not install anything any more.
    fs.rmSync(file, { force: true });
    await killPid(pid);
    throw new Error('PowerShell did not run its script');
  }
  log.info(`a watcher (pid ${pid}) will install ${version} once Dorvane exits`);
}

async function handOverOnce(version: string, how: InstallHow): Promise<UpdateOutcome> {
  const { app } = platform();
  const isNoted = changeMarker({
    installingTo: version,
    installingFrom: app.version,
    installingHow: how,
    installingAt: new Date().toISOString(),
  });
  // The next launch would not know of the attempt, and one that fails would be made again and again.
  if (!isNoted)
    return { ok: false, message: said('The update could not be noted on this disk, so it waits.') };
  try {
    await startWatcher(version);
  } catch (error) {
    log.error('could not start the update watcher:', error);
    changeMarker({
      installingTo: undefined,
      installingFrom: undefined,
      installingHow: undefined,
      installingAt: undefined,
    });
    publish({ stage: 'failed', error: said('The installer would not start.') });
    return { ok: false, message: said('The update watcher would not start.') };
  }
  log.info(`installing ${version} (${how}), and Dorvane will start again when it is done`);
  publish({ stage: 'installing', version, error: null });
  // At launch nothing has been started, so there is nothing to stop.
  if (how === 'launch') setTimeout(() => app.exit(0), EXIT_AT_LAUNCH_MS);
  else setTimeout(() => app.quit(), QUIT_AFTER_MS);
  return { ok: true };
}

/** On success the program ends a moment later. A second click joins the first: two installers would fight. */
export async function handOver(version: string, how: InstallHow): Promise<UpdateOutcome> {
  if (updateState().stage === 'installing') return { ok: true };
  startingWatcher ??= handOverOnce(version, how).finally(() => (startingWatcher = undefined));
  return startingWatcher;
}
