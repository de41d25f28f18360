// Looks the machine over at start-up, and says in the log what was found.
import { platform } from '../../../platform/current.ts';
import { logger } from '../log/logger.ts';
import { machineLogLine } from './facts.ts';
import { dataLocations } from './locations.ts';
import { currentMachine, detectLinuxTools } from './machine.ts';

const log = logger('platform');

/** Does not wait for the probe. */
export function startMachineProbe(): void {
  void detectLinuxTools().then(() => console.log(machineLogLine(currentMachine())));
  const { os, paths } = platform().app;
  const { xdg, data, configHome } = dataLocations(paths.userData, os, process.env, paths.home);
  if (!xdg) log.warn(`the data folder ${data} is outside the XDG config folder ${configHome || '(unknown)'}`);
}
