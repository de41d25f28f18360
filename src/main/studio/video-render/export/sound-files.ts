// The sounds of an export: reads them from disk and sends them ahead to the encoding page.
import { stat } from 'node:fs/promises';
import path from 'node:path';
import type {
  SentFile,
  SoundEvent,
  SoundtrackRequest,
  ToEncoder,
} from '../../../../shared/video-render/port-messages.ts';
import { logger } from '../../../core/log/logger.ts';
import { piecesOf } from './output-files.ts';
import type { Recordings } from './recordings.ts';
import type { ExportAudio, ExportTrack } from './request.ts';

const MEBIBYTE = 1024 * 1024;
const LARGEST_VOICE = 64 * MEBIBYTE;
const LARGEST_TRACK = 128 * MEBIBYTE;

const log = logger('video export');

type Send = (message: ToEncoder) => Promise<void>;

export class FileSender {
  readonly #send: Send;
  #lastFile = 0;

  constructor(send: Send) {
    this.#send = send;
  }

  async send(file: string): Promise<SentFile> {
    const number = ++this.#lastFile;
    for await (const bytes of piecesOf(file)) await this.#send({ t: 'part', file: number, bytes });
    return number;
  }

  /** Null for a file that is missing, unreadable or larger than it may be. */
  async sendUpTo(largest: number, file: string): Promise<SentFile | null> {
    try {
      const facts = await stat(file);
      return facts.isFile() && facts.size <= largest ? await this.send(file) : null;
    } catch {
      return null;
    }
  }
}

async function sendTracks(
  files: FileSender,
  tracks: readonly ExportTrack[],
): Promise<SoundtrackRequest['tracks']> {
  const sent: SoundtrackRequest['tracks'] = [];
  for (const { path: file, attribution: _credit, ...options } of tracks) {
    const bytes = await files.sendUpTo(LARGEST_TRACK, file);
    if (bytes === null) log.warn(`sound file left out (unreadable or too big): ${path.basename(file)}`);
    else sent.push({ ...options, bytes });
  }
  return sent;
}

/** Null when there is nothing to hear: the video is silent then. */
export async function sendSounds(
  audio: ExportAudio | undefined,
  pictureEvents: SoundEvent[],
  files: FileSender,
  recordings: Recordings,
): Promise<SoundtrackRequest | null> {
  if (!audio) return null;

  const voice: SoundtrackRequest['voice'] = [];
  for (const { at, path: file } of audio.voice ?? []) {
    const bytes = await files.sendUpTo(LARGEST_VOICE, file);
    if (bytes !== null) voice.push({ at, bytes });
  }
  const tracks = await sendTracks(files, audio.tracks ?? []);
  const segments = audio.segments ?? [];
  const heard = (audio.sources ?? []).filter(({ key }) => segments.some((segment) => segment.key === key));
  const sources = await Promise.all(
    heard.map(async ({ path: file, ...source }) => ({
      ...source,
      ...(await recordings.add(source.key, file)),
    })),
  );

  const sfx = audio.sfx === true;
  const isSilent = !sfx && !voice.length && !tracks.length && !sources.length;
  if (isSilent) return null;
  const events = audio.events ?? pictureEvents;
  return { voice, sources, segments, tracks, events, sfx, speech: audio.speech, fades: audio.fades };
}
