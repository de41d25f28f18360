// Quiet while the microphone is open. A mute that the program took never outlives it.
import { markLegacyUnmuted, needsLegacyUnmute } from '../../core/store/data/markers.ts';
import { getSettings } from '../../core/store/settings.ts';
import { stopMuteWatch, watchForStrandedMute } from './mute-watch.ts';
import { recoverHeldMute, resumeAllMedia, unmuteLeftoverFromOldBuild } from './quiet.ts';

export async function startMedia(): Promise<void> {
  const leftover = needsLegacyUnmute() ? unmuteLeftoverFromOldBuild().then(markLegacyUnmuted) : undefined;
  watchForStrandedMute();
  await Promise.all([leftover, recoverHeldMute()]);
}

export async function stopMedia(): Promise<void> {
  stopMuteWatch();
  await resumeAllMedia(getSettings().muteMusicWhileDictating);
}
