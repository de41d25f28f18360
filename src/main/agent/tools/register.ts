// The tools that belong to no other feature, and what screen sharing needs to know about the person.
import { platform } from '../../../platform/current.ts';
import { dictationInFlight, isActive } from '../../core/lifecycle/activity.ts';
import { FLAGS } from '../../core/machine/flags.ts';
import { getSettings } from '../../core/store/settings.ts';
import { olderAppTools } from './core/older-app-tools.ts';
import { runTools } from './core/run-tools.ts';
import { shellTools } from './core/shell-tools.ts';
import { registerTools } from './registry.ts';
import { backgroundWorkOf, configureBackgroundWork } from './sharing/background-work.ts';
import { setScreenProbe } from './sharing/screen-gate.ts';

export function registerAgentTools(): void {
  configureBackgroundWork(() => backgroundWorkOf(getSettings()));
  setScreenProbe({
    idleSeconds: () => platform().power.idleSeconds(),
    locked: () => platform().power.isLocked(),
    // The words are still to be typed while they are transcribed, so the focus has to stay where it is.
    dictating: () => dictationInFlight() || isActive('transcribing'),
  });
  registerTools([...runTools, ...shellTools]);
  if (!FLAGS.winTools) registerTools(olderAppTools);
}
