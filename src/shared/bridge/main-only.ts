// Channels that the main process answers or pushes on, but that no member of the page's object reaches.
import { call, subscription } from './member.ts';

export const MAIN_ONLY = {
  inputDiagnostics: call('diagnostics:input'),
  timingReport: call('timing:report'),
  sessionsOpen: call('sessions:open'),
  finalCorrection: subscription('transcript:final-correction'),
  route: subscription('transcript:route'),
};
