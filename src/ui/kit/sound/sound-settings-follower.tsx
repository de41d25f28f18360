// Draws nothing: it keeps a window's cue preferences current for as long as it is mounted.
import { useEffect } from 'react';
import { followSoundSettings } from './cue-player.ts';

export function SoundSettingsFollower() {
  useEffect(() => followSoundSettings(), []);
  return null;
}
