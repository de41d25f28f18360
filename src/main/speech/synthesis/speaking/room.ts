// Pauses what else is playing for as long as the agent has something to say.
import { getSettings } from '../../../core/store/settings.ts';
import { pauseMedia, resumeMedia } from '../../quiet/quiet.ts';

const holds = new Set<symbol>();

const quieten = () => getSettings().muteMusicWhileDictating;

/** Gives the function that lets go again. */
export function holdRoom(): () => void {
  const hold = Symbol('line');
  if (holds.add(hold).size === 1) void pauseMedia(quieten(), 'agent-voice', { mute: false });
  return () => {
    if (holds.delete(hold) && holds.size === 0) void resumeMedia(quieten(), 'agent-voice');
  };
}

export function releaseRoom(): void {
  if (holds.size === 0) return;
  holds.clear();
  void resumeMedia(quieten(), 'agent-voice');
}
