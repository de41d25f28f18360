// Releases a mute of ours that nobody holds any more.
import { SECOND_MS, type Timer } from '../../../shared/basics/time.ts';
import { muteState, releaseStrandedMute } from './quiet.ts';

const MUTE_WATCH_MS = 5000;
const STRANDED_AFTER_MS = 30_000;

let timer: Timer | undefined;

export function stopMuteWatch(): void {
  clearInterval(timer);
}

export function watchForStrandedMute(strandedAfterMs = STRANDED_AFTER_MS): void {
  let unheldSince: number | undefined;
  const look = () => {
    const { holding, holders } = muteState();
    if (!holding || holders.length > 0) {
      unheldSince = undefined;
      return;
    }
    unheldSince ??= Date.now();
    const unheldMs = Date.now() - unheldSince;
    if (unheldMs < strandedAfterMs) return;
    unheldSince = undefined;
    void releaseStrandedMute(`held for ${Math.round(unheldMs / SECOND_MS)}s with no active run`);
  };
  stopMuteWatch();
  timer = setInterval(look, MUTE_WATCH_MS).unref();
}
