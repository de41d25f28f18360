// Puts the transcribed pieces of a dictation together, and records how each seam was resolved.
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { logger } from '../../../core/log/logger.ts';
import type { QuietEnds } from '../../transcription/clip.ts';
import { joinOntoLine, type JoinResolution } from './join-seam.ts';

const log = logger('stitch');

/** The index of a release piece that came without one. Nothing is ever missing in front of it. */
export const UNNUMBERED_FINAL = Number.MAX_SAFE_INTEGER;
/** In less than this nothing is said. */
const SHORTEST_SOUND_MS = 100;
const SUMMARY_ORDER = [
  'merged',
  'realigned',
  'contained',
  'clean',
  'duplicate',
  'gap',
  'unresolved',
] as const;

export interface ChunkPiece {
  index: number;
  text: string;
  /** The cut in FRONT of this piece was made in mid-speech, so a word may be split there. */
  hardCut: boolean;
  /** How much audio at its start repeats the piece before. */
  overlapMs?: number;
  quiet?: QuietEnds;
  /** The release piece. When none is marked, the last one is. */
  final?: boolean;
}

export interface Seam {
  /** The piece that was joined on. */
  index: number;
  /** "gap": pieces are missing in between. "duplicate": two pieces had this index. */
  resolution: JoinResolution | 'gap' | 'duplicate';
  overlapWords: number;
  hardCut: boolean;
  final: boolean;
  /** Where the piece begins in the text. Only for an unresolved seam. */
  at?: number;
}

export interface StitchResult {
  text: string;
  /** A seam at a hard cut is unresolved. */
  needsHealing: boolean;
  merged: number;
  seams: Seam[];
  unresolved: number;
}

export interface ClosedDictation extends StitchResult {
  pieces: number;
  /** The indices that never came back, ascending. */
  missing: number[];
}

const isMismatch = ({ resolution }: Seam) => resolution === 'unresolved' || resolution === 'gap';

/** One piece for each index, in order: the longest, and of equals the first. */
function withoutRepeats(pieces: readonly ChunkPiece[]): { unique: ChunkPiece[]; duplicates: Seam[] } {
  const byIndex = new Map<number, ChunkPiece>();
  const duplicates: Seam[] = [];
  for (const piece of pieces.toSorted((first, second) => first.index - second.index)) {
    const { index, hardCut } = piece;
    const held = byIndex.get(index);
    if (held) duplicates.push({ index, resolution: 'duplicate', overlapWords: 0, hardCut, final: false });
    if (!held || piece.text.trim().length > held.text.trim().length) byIndex.set(index, piece);
  }
  return { unique: [...byIndex.values()], duplicates };
}

/** A blank piece counts as present. */
function isMissingBetween(after: number, index: number, pieces: readonly ChunkPiece[]): boolean {
  if (index === UNNUMBERED_FINAL) return false;
  for (let between = after + 1; between < index; between++) {
    if (!pieces.some((piece) => piece.index === between)) return true;
  }
  return false;
}

/** In how much of the sound that they share two pieces both heard speech. Undefined when that is not known. */
function speechShared(before: ChunkPiece | undefined, { overlapMs, quiet }: ChunkPiece): number | undefined {
  if (overlapMs === undefined) return undefined;
  const sharedMs = overlapMs - (before?.quiet?.endMs ?? 0) - (quiet?.startMs ?? 0);
  return sharedMs < SHORTEST_SOUND_MS ? 0 : sharedMs;
}

export function stitch(
  pieces: readonly ChunkPiece[],
  { quiet = false, language }: { quiet?: boolean; language?: string | null } = {},
): StitchResult {
  const { unique, duplicates } = withoutRepeats(pieces);
  const [first, ...rest] = unique.filter(({ text }) => text.trim());
  const isMarked = first?.final || rest.some(({ final }) => final);

  const joins: Seam[] = [];
  let text = first?.text.trim() ?? '';
  let isOneLine = false;
  let before = first;
  for (const piece of rest) {
    const { index, hardCut } = piece;
    const final = isMarked ? piece.final === true : piece === rest.at(-1);
    if (before && isMissingBetween(before.index, index, pieces)) {
      text = `${text} ${piece.text.trim()}`;
      isOneLine = false;
      joins.push({ index, resolution: 'gap', overlapWords: 0, hardCut, final });
    } else {
      const overlapMs = speechShared(before, piece);
      const join = joinOntoLine(isOneLine ? text : collapseSpaces(text), piece.text, {
        overlapMs,
        final,
        language,
      });
      const { resolution, overlapWords, at } = join;
      text = join.text;
      isOneLine = true;
      joins.push({ index, resolution, overlapWords, hardCut, final, at });
    }
    before = piece;
  }

  const seams = [...duplicates, ...joins];
  if (!quiet && first && seams.length > 0) log.info(describeSeams(seams));
  const unresolved = joins.filter(isMismatch).length;
  return {
    text,
    needsHealing: joins.some(({ resolution, hardCut }) => hardCut && resolution === 'unresolved'),
    merged: joins.length - unresolved,
    seams,
    unresolved,
  };
}

export function describeSeams(seams: readonly Seam[]): string {
  const counts = SUMMARY_ORDER.flatMap((name) => {
    const count = seams.filter(({ resolution }) => resolution === name).length;
    return count > 0 ? `${count} ${name}` : [];
  });
  const each = seams.map(
    ({ index, final, resolution, overlapWords }) =>
      `#${index}${final ? '*' : ''} ${resolution}${overlapWords > 0 ? ` ${overlapWords}w` : ''}`,
  );
  const mismatches = seams.filter(isMismatch).length;
  return `${seams.length} seam(s): ${counts.join(', ')} · stitch mismatches: ${mismatches} · ${each.join(', ')}`;
}

/** Null when the dictation had no piece at all, transcribed or missing. */
export function closeDictation(
  pieces: readonly ChunkPiece[],
  missingIndices: Iterable<number>,
  language?: string | null,
): ClosedDictation | null {
  const missing = [...new Set(missingIndices)].toSorted((first, second) => first - second);
  if (pieces.length === 0 && missing.length === 0) return null;
  return { ...stitch(pieces, { language }), pieces: pieces.length, missing };
}
