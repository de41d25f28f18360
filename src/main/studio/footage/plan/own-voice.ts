// Finds out whether somebody talks in the sound that was put on a silent recording. Then it is no music, which would
// begin again at its end, but the video's voice.
import path from 'node:path';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import type { EDL } from '../../../../shared/video/footage/edl.ts';
import { logger } from '../../../core/log/logger.ts';
import { transcribeVideo } from '../../media/recordings/transcribe-video.ts';
import { stamp } from '../../media/transcript/clock.ts';
import { type Edited, playedMs } from '../edits/operation.ts';
import { isHeard } from '../edits/sound.ts';
import { hasBeat } from '../slots.ts';

const log = logger('footage');
/** A shorter quiet is not worth a word. */
const NOTABLE_MS = 500;

/** 0 where nobody talks, or nobody can tell. */
async function voiceMsOf(file: string, signal?: AbortSignal): Promise<number> {
  try {
    // Words are heard in songs too.
    if ((await hasBeat.current?.(file, signal)) !== false) return 0;
    const { segments, durationMs } = await transcribeVideo(file, signal);
    return segments.length > 0 ? durationMs : 0;
  } catch (error) {
    log.info(`a sound was not listened to: ${errorMessage(error)}`);
    return 0;
  }
}

/** Null when nothing changes. */
export async function ownVoice(edl: EDL, signal?: AbortSignal): Promise<Edited | null> {
  const { music } = edl.audio;
  if (!music || music.voiceMs !== undefined || isHeard(edl)) return null;
  const voiceMs = await voiceMsOf(music.path, signal);
  signal?.throwIfAborted();
  const known = { ...edl, audio: { ...edl.audio, music: { ...music, voiceMs } } };
  if (voiceMs === 0) return { edl: known, did: '' };
  const left = playedMs(edl) - voiceMs;
  const end =
    left > NOTABLE_MS
      ? `, and after it, from ${stamp(voiceMs)}, the video is silent`
      : left < -NOTABLE_MS
        ? `, but only up to ${stamp(playedMs(edl))}, where the video ends: tell the user`
        : '';
  return {
    edl: known,
    did: `Somebody talks in ${path.basename(music.path)}, so it is heard once, as loud as a voice${end}`,
  };
}
