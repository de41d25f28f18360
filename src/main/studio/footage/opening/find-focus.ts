// Where a recording has what people look at: a face, or else where the picture moves.
import { asList, asNumber, asRecord, isRecord } from '../../../../shared/basics/records.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { unlessAborted } from '../../../../shared/basics/time.ts';
import type { Box, EDL, Reframe } from '../../../../shared/video/footage/edl.ts';
import { playedPieces } from '../../../../shared/video/footage/pieces.ts';
import { logger } from '../../../core/log/logger.ts';
import { withReadingPage } from '../../media/recordings/reading-page.ts';

const log = logger('footage');

const LOOKS = 5;
/** A face in fewer of the pictures only passes by. */
const LEAST_SHARE = 0.3;

export interface Look {
  face: Box | null;
  /** The middle of what has changed since the look before; null where nothing has. */
  moved: { x: number; y: number } | null;
}

const middleOf = (numbers: readonly number[]) =>
  numbers.toSorted((one, other) => one - other)[Math.floor(numbers.length / 2)] ?? 0.5;

/** One place for the whole recording, so that the frame stands still. */
export function focusOf(looks: readonly Look[]): Pick<Reframe, 'x' | 'y' | 'face'> {
  const faces = looks.flatMap(({ face }) => face ?? []);
  if (faces.length > 0 && faces.length >= LEAST_SHARE * looks.length) {
    const of = (read: (face: Box) => number) => middleOf(faces.map(read));
    const face = { x: of(({ x }) => x), y: of(({ y }) => y), w: of(({ w }) => w), h: of(({ h }) => h) };
    return { x: face.x + face.w / 2, y: face.y + face.h / 2, face };
  }
  const moves = looks.flatMap(({ moved }) => moved ?? []);
  return { x: middleOf(moves.map(({ x }) => x)), y: middleOf(moves.map(({ y }) => y)), face: null };
}

function readBox(value: unknown): Box | null {
  if (!isRecord(value)) return null;
  const { x, y, w, h } = value;
  return { x: asNumber(x), y: asNumber(y), w: asNumber(w), h: asNumber(h) };
}

/**
 * Looks once, and for as long as a busy computer needs. An edit whose recording cannot be looked at keeps the middle in
 * view.
 */
export async function withFocus(edl: EDL, signal = new AbortController().signal): Promise<EDL> {
  const [source] = edl.sources;
  if (!source || edl.reframe.face !== undefined) return edl;
  const pieces = playedPieces(edl).filter(({ sourceId }) => sourceId === source.id);
  const length = pieces.reduce((total, { inMs, outMs }) => total + outMs - inMs, 0);
  const times = Array.from({ length: LOOKS }, (_, index) => {
    let left = (length * (index + 0.5)) / LOOKS;
    const piece = pieces.find(({ inMs, outMs }) => {
      if (left < outMs - inMs) return true;
      left -= outMs - inMs;
      return false;
    });
    return (piece?.inMs ?? 0) + left;
  });
  try {
    const looks = await withReadingPage(async (page) => {
      await page.ask('openVideo', page.grant(source.path), source.path);
      const found = await unlessAborted(page.ask('findFocus', times), signal, []);
      return asList(found).map((given): Look => {
        const { face, moved } = asRecord(given);
        const place = isRecord(moved) ? { x: asNumber(moved.x), y: asNumber(moved.y) } : null;
        return { face: readBox(face), moved: place };
      });
    });
    if (looks.length === 0) return edl;
    return { ...edl, reframe: { ...edl.reframe, ...focusOf(looks) } };
  } catch (error) {
    log.warn(`nobody was looked for in the picture: ${errorMessage(error)}`);
    return edl;
  }
}
