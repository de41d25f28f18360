// The recordings of a meeting, which are kept when the user wants that. They can be transcribed again.
import fs from 'node:fs';
import path from 'node:path';
import { orElse } from '../../../../shared/basics/attempt.ts';
import type { MeetChannel } from '../../../../shared/meetings/segments.ts';
import { logger } from '../../../core/log/logger.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { untilRemoved } from '../../../core/store/until-written.ts';
import { audioDir } from '../store/paths.ts';
import type { LiveMeeting } from './live-meeting.ts';

const log = logger('meet');

/** "system-000012500.webm": the channel, and where it begins on the meeting's clock. */
const CLIP_NAME = /^(mic|system)-(\d{9})\.\w+$/;

export interface KeptClip {
  file: string;
  channel: MeetChannel;
  offsetMs: number;
}

/** A meeting that is discarded meanwhile leaves nothing behind. */
export async function writeAudio(
  { id, abort }: LiveMeeting,
  channel: MeetChannel,
  offsetMs: number,
  audio: Uint8Array,
  mimeType: string,
): Promise<void> {
  if (isIncognito() || abort.signal.aborted) return;
  const folder = audioDir(id);
  const name = `${channel}-${String(offsetMs).padStart(9, '0')}.${mimeType.includes('mp4') ? 'm4a' : 'webm'}`;
  try {
    await fs.promises.mkdir(folder, { recursive: true });
    await fs.promises.writeFile(path.join(folder, name), audio);
    if (abort.signal.aborted) removeAudio(id);
  } catch (error) {
    log.error('could not keep the audio:', error);
  }
}

export function removeAudio(meetingId: string): void {
  untilRemoved(audioDir(meetingId));
}

/** By offset. */
export function audioClips(meetingId: string): KeptClip[] {
  const folder = audioDir(meetingId);
  return orElse(() => fs.readdirSync(folder), [])
    .flatMap((name): KeptClip[] => {
      const [, channel, offset] = CLIP_NAME.exec(name) ?? [];
      if (!channel) return [];
      return [
        {
          file: path.join(folder, name),
          channel: channel === 'mic' ? 'mic' : 'system',
          offsetMs: Number(offset),
        },
      ];
    })
    .sort((one, other) => one.offsetMs - other.offsetMs);
}
