// The sound of a meeting that is still to be transcribed. It lies encrypted on the disk until it has been read, and is
// then deleted, also where no recordings are kept. In incognito, and where the system protects no key, it stays in memory.
import path from 'node:path';
import { sum } from '../../../../shared/basics/numbers.ts';
import type { MeetChannel } from '../../../../shared/meetings/segments.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { readSealedFile, writeSealedFile } from '../../../core/store/sealed.ts';
import { untilRemoved } from '../../../core/store/until-written.ts';
import { fileNamesIn, removeQuietly } from '../../../core/store/upkeep.ts';
import { unreadDir } from './paths.ts';

/** "mic-000020000-19500.webm": the channel, where it begins on the meeting's clock, and how long it is. */
const PIECE_NAME = /^(mic|system)-(\d{9})-(\d+)\.(webm|m4a)$/;

export interface UnreadPiece {
  channel: MeetChannel;
  offsetMs: number;
  durationMs: number;
  mimeType: string;
}

/** By meeting, and then by name. */
const inMemory = new Map<string, Map<string, Uint8Array>>();

function nameOf({ channel, offsetMs, durationMs, mimeType }: UnreadPiece): string {
  const type = mimeType.includes('mp4') ? 'm4a' : 'webm';
  return `${channel}-${String(offsetMs).padStart(9, '0')}-${Math.round(durationMs)}.${type}`;
}

function pieceNamed(name: string): UnreadPiece | [] {
  const [, channel, offset, duration, type] = PIECE_NAME.exec(name) ?? [];
  if (!channel) return [];
  return {
    channel: channel === 'mic' ? 'mic' : 'system',
    offsetMs: Number(offset),
    durationMs: Number(duration),
    mimeType: type === 'm4a' ? 'audio/mp4' : 'audio/webm',
  };
}

export function holdPiece(
  meetingId: string,
  piece: UnreadPiece,
  audio: Uint8Array,
  { onDisk = true }: { onDisk?: boolean } = {},
): void {
  const name = nameOf(piece);
  if (onDisk && !isIncognito() && writeSealedFile(path.join(unreadDir(meetingId), name), audio)) return;
  const held = inMemory.get(meetingId) ?? new Map<string, Uint8Array>();
  inMemory.set(meetingId, held.set(name, audio));
}

/** By offset. */
export function unreadPieces(meetingId: string): UnreadPiece[] {
  const names = [...(inMemory.get(meetingId)?.keys() ?? []), ...fileNamesIn(unreadDir(meetingId))];
  return names.flatMap(pieceNamed).toSorted((one, other) => one.offsetMs - other.offsetMs);
}

/** How much of the meeting they are; without `but`, which is about to be released. Both sides are recorded at once. */
export function unreadMs(meetingId: string, but?: UnreadPiece): number {
  const left = unreadPieces(meetingId).filter((piece) => !but || nameOf(piece) !== nameOf(but));
  const lengthOf = (side: MeetChannel) =>
    sum(left.filter(({ channel }) => channel === side).map(({ durationMs }) => durationMs));
  return Math.max(lengthOf('mic'), lengthOf('system'));
}

/** Null for one that is gone or damaged. Throws while it cannot be read. */
export function soundOf(meetingId: string, piece: UnreadPiece): Uint8Array | null {
  const name = nameOf(piece);
  return inMemory.get(meetingId)?.get(name) ?? readSealedFile(path.join(unreadDir(meetingId), name));
}

export function releasePiece(meetingId: string, piece: UnreadPiece): void {
  const name = nameOf(piece);
  if (!inMemory.get(meetingId)?.delete(name)) removeQuietly(path.join(unreadDir(meetingId), name));
}

export function releaseAll(meetingId: string): void {
  inMemory.delete(meetingId);
  untilRemoved(unreadDir(meetingId));
}
