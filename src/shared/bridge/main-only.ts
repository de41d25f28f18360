// Channels that the main process answers or pushes on, but that no member of the page's object reaches.
import { call, subscription } from './member.ts';

export interface InputDiagnostics {
  /** Bound presses that came while the program was injecting keys of its own. */
  gateOpenPresses: number;
  hookRepairs: number;
  hookRunning: boolean;
  secondsSinceLastHookEvent: number | null;
  desktopSwitches: number;
}

export const MAIN_ONLY = {
  inputDiagnostics: call('diagnostics:input').typed<[], InputDiagnostics>(),
  timingReport: call('timing:report').typed<[], string>(),
  sessionsOpen: call('sessions:open').typed<[], boolean>(),
  finalCorrection: subscription('transcript:final-correction').typed<[text: string]>(),
  route: subscription('transcript:route').typed<[degraded: boolean]>(),
};
