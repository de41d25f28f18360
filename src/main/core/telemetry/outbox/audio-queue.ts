// Sampled raw recordings. Their upload is switched off: nothing is queued, and what an older version left is deleted.
import { randomUUID } from 'node:crypto';
import fs from 'node:fs';
import path from 'node:path';
import { asNumber, asRecord, asString, parseJson } from '../../../../shared/basics/records.ts';
import { logger } from '../../log/logger.ts';
import { consent, isSettled, send, type Verdict } from './connection.ts';
import { listFiles, outboxPath, prune, readQueued, remove, writeQueued } from './files.ts';

const RAW_CLIPS_LEAVE: boolean = false;
const VOICE_SAMPLE_ONE_IN = 10;
const SIDE_SUFFIX = '.meta.json';
const EXTENSIONS = new Map([
  ['audio/webm', 'webm'],
  ['audio/ogg', 'ogg'],
  ['audio/mp4', 'm4a'],
]);

const clipsMayLeave = () => RAW_CLIPS_LEAVE && consent().audio;
const baseOf = (clip: string) => path.parse(clip).name;
const sideFileOf = (clip: string) => outboxPath('audio', baseOf(clip) + SIDE_SUFFIX);

/** The type without its parameters; null for one that the server does not take. */
export function acceptedAudioType(mimeType: string): string | null {
  const type = mimeType.split(';')[0]?.trim().toLowerCase() ?? '';
  return EXTENSIONS.has(type) ? type : null;
}

/** The same answer for every piece of one dictation. */
function sampledForVoice(dictationId?: string): boolean {
  if (!dictationId) return Math.random() < 1 / VOICE_SAMPLE_ONE_IN;
  let hash = 0;
  for (let index = 0; index < dictationId.length; index++)
    hash = (Math.imul(hash, 31) + dictationId.charCodeAt(index)) >>> 0;
  return hash % VOICE_SAMPLE_ONE_IN === 0;
}

function removeClip(clip: string): void {
  remove(clip);
  remove(sideFileOf(clip));
}

export function queueAudio(
  bytes: Uint8Array,
  givenType: string,
  durationMs?: number,
  dictationId?: string,
): void {
  if (!clipsMayLeave() || bytes.length === 0 || !sampledForVoice(dictationId)) return;
  const mimeType = acceptedAudioType(givenType);
  if (!mimeType) return;
  const suffix = `.${EXTENSIONS.get(mimeType)}`;
  try {
    const clip = outboxPath('audio', randomUUID() + suffix);
    writeQueued(clip, bytes);
    fs.writeFileSync(sideFileOf(clip), JSON.stringify({ mimeType, durationMs }));
    prune('audio', listFiles(outboxPath('audio'), suffix), removeClip);
  } catch (error) {
    logger('events').warn('could not queue a clip:', error);
  }
}

export function discardQueuedAudio(): void {
  remove(outboxPath('audio'));
}

export async function drainAudio(): Promise<Verdict> {
  const clips = listFiles(outboxPath('audio'), '').filter(
    (file) => !file.endsWith(SIDE_SUFFIX) && !file.endsWith('.tmp'),
  );
  for (const clip of clips) {
    if (!clipsMayLeave()) {
      discardQueuedAudio();
      break;
    }
    const bytes = readQueued(clip);
    if (!bytes) continue;
    const side = asRecord(parseJson(readQueued(sideFileOf(clip))?.toString('utf8') ?? ''));
    const verdict = await send('/api/audio', bytes, {
      'content-type': asString(side.mimeType, 'audio/webm'),
      'x-dorvane-id': baseOf(clip),
      'x-dorvane-duration-ms': String(Math.round(asNumber(side.durationMs))),
    });
    if (!isSettled(verdict)) return verdict;
    removeClip(clip);
  }
  return 'sent';
}
