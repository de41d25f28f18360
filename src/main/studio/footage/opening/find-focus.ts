// Where a recording has what people look at: a face, or else where the picture moves.
import { clamp, sum } from '../../../../shared/basics/numbers.ts';
import { asList, asNumber, asRecord, isRecord } from '../../../../shared/basics/records.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { unlessAborted } from '../../../../shared/basics/time.ts';
import type { Box, EDL, FootageSource, QuarterTurn, Reframe } from '../../../../shared/video/footage/edl.ts';
import { boxAround, playedPieces } from '../../../../shared/video/footage/pieces.ts';
import { logger } from '../../../core/log/logger.ts';
import { statOrNull } from '../../../core/store/file-facts.ts';
import { withReadingPage } from '../../media/recordings/reading-page.ts';
import { turnedBy } from '../edits/picture.ts';

const log = logger('footage');

const LOOKS = 5;
/** A frame that follows somebody looks twice a second, and less often in a long recording. */
const FOLLOW_EVERY_MS = 500;
const MOST_LOOKS = 120;
/** A face in fewer of the pictures only passes by. */
const LEAST_SHARE = 0.3;

export interface Look {
  ms: number;
  face: Box | null;
  /** The faces beside it. Absent where nobody else was looked for. */
  others?: readonly Box[];
  /** Where the face is that was found before, when a zoom has left only a part of it in the picture. */
  partly?: Box;
  /** Where across the picture there is most to see, if there is no face. */
  fullest?: number;
  /** The middle of what has changed since the look before; null where nothing has. */
  moved: { x: number; y: number } | null;
}

const middleOf = (numbers: readonly number[]) =>
  numbers.toSorted((one, other) => one - other)[Math.floor(numbers.length / 2)] ?? 0.5;

/** How far the hair reaches above a face as it is found, as a share of it. */
const HAIR = 0.5;

/** With its hair, so that a frame which moves up and down has room above it. */
const middleOfHead = ({ x, y, w, h }: Box) => ({ x: x + w / 2, y: y + ((1 - HAIR) * h) / 2 });

function usualBox(boxes: readonly Box[]): Box {
  const of = (read: (box: Box) => number) => middleOf(boxes.map(read));
  return { x: of(({ x }) => x), y: of(({ y }) => y), w: of(({ w }) => w), h: of(({ h }) => h) };
}

/** Who sits beside that face for much of the time, each where they are seen mostly. */
function othersBeside(looks: readonly Look[]): Box[] {
  const searched = looks.flatMap(({ others }) => (others ? [others] : []));
  const people: Box[][] = [];
  for (const box of searched.flat()) {
    const known = people.find(([first]) => first && Math.abs(first.x - box.x) < first.w);
    if (known) known.push(box);
    else people.push([box]);
  }
  return people.filter(({ length }) => length >= LEAST_SHARE * searched.length).map(usualBox);
}

/** What the recording shows most. */
export function focusOf(looks: readonly Look[]): Pick<Reframe, 'x' | 'y' | 'face' | 'others'> {
  const faces = looks.flatMap(({ face }) => face ?? []);
  if (faces.length > 0 && faces.length >= LEAST_SHARE * looks.length) {
    const face = usualBox(faces);
    const others = othersBeside(looks);
    if (others.length === 0) return { ...middleOfHead(face), face };
    return { ...middleOfHead(boxAround([face, ...others])), face, others };
  }
  const moves = looks.flatMap(({ moved }) => moved ?? []);
  return { x: middleOf(moves.map(({ x }) => x)), y: middleOf(moves.map(({ y }) => y)), face: null };
}

/** What was seen of the recordings that were looked at last, by the file as it was then. */
const lookedAt = new Map<string, readonly Look[]>();
const MOST_KEPT = 8;

function keyOf({ path, turn }: FootageSource): string {
  const { size = 0, mtimeMs = 0 } = statOrNull(path) ?? {};
  return `${path}|${turn ?? 0}|${size}|${mtimeMs}`;
}

/** The looks that were taken nearest to those moments; null where one is missing. */
export function looksNear(known: readonly Look[], moments: readonly number[]): Look[] | null {
  const [first = 0, last = 0] = [moments[0], moments.at(-1)];
  const reach = Math.max(FOLLOW_EVERY_MS, (last - first) / Math.max(1, moments.length - 1)) / 2;
  const near = moments.flatMap((ms) => {
    const away = known.map((look) => Math.abs(look.ms - ms));
    const nearest = Math.min(...away);
    return nearest <= reach ? (known[away.indexOf(nearest)] ?? []) : [];
  });
  return near.length === moments.length ? [...new Set(near)] : null;
}

function keepLooks(key: string, looks: readonly Look[]): void {
  const known = lookedAt.get(key) ?? [];
  lookedAt.delete(key);
  // The larger part of a look is the search for faces, and one look at a recording serves all of its edits.
  lookedAt.set(key, looks.length >= known.length ? looks : known);
  for (const oldest of [...lookedAt.keys()].slice(0, -MOST_KEPT)) lookedAt.delete(oldest);
}

/** What is seen beside the outer faces, as a share of one. */
const SHOULDERS = 0.2;

/** From the first to the last place across its picture where somebody was seen. */
export function peopleAcross(source: FootageSource): [from: number, to: number] {
  const looks = lookedAt.get(keyOf(source)) ?? [];
  const faces = looks.flatMap(({ face, others = [] }) => (face ? [face, ...others] : []));
  if (faces.length === 0) return [0, 1];
  const { x, w } = boxAround(faces);
  const beside = SHOULDERS * Math.max(...faces.map((face) => face.w));
  return [Math.max(0, x - beside), Math.min(1, x + w + beside)];
}

/** So many looks without a face, before and after one, are no chance: the camera shows something else. */
const AWAY = 2;

export const isTurnedAway = (looks: readonly Look[], at: number) =>
  looks.slice(Math.max(0, at - AWAY), at + AWAY + 1).every(({ face }) => face === null);

function momentsOf(edl: EDL, sourceId: string, follows: boolean): number[] {
  const pieces = playedPieces(edl).filter((piece) => piece.sourceId === sourceId);
  const length = sum(pieces.map(({ inMs, outMs }) => outMs - inMs));
  const count = follows ? clamp(Math.ceil(length / FOLLOW_EVERY_MS), LOOKS, MOST_LOOKS) : LOOKS;
  return Array.from({ length: count }, (_, index) => {
    let left = (length * (index + 0.5)) / count;
    const piece = pieces.find(({ inMs, outMs }) => {
      if (left < outMs - inMs) return true;
      left -= outMs - inMs;
      return false;
    });
    return (piece?.inMs ?? 0) + left;
  });
}

function readBox(value: unknown): Box | null {
  if (!isRecord(value)) return null;
  const { x, y, w, h } = value;
  return { x: asNumber(x), y: asNumber(y), w: asNumber(w), h: asNumber(h) };
}

function lookAt(
  { path, turn }: FootageSource,
  moments: readonly number[],
  signal: AbortSignal,
): Promise<Look[]> {
  return withReadingPage(async (page) => {
    await page.ask('openVideo', page.grant(path), turn ?? 0);
    const found = await unlessAborted(page.ask('findFocus', moments), signal, []);
    return asList(found).map((given): Look => {
      const { ms, face, others, partly, fullest, moved } = asRecord(given);
      const cut = readBox(partly);
      const place = isRecord(moved) ? { x: asNumber(moved.x), y: asNumber(moved.y) } : null;
      const beside = Array.isArray(others) && { others: asList(others).flatMap((box) => readBox(box) ?? []) };
      return {
        ms: asNumber(ms),
        face: readBox(face),
        ...beside,
        ...(cut && { partly: cut }),
        fullest: asNumber(fullest, 0.5),
        moved: place,
      };
    });
  });
}

/** What is known of those moments, or else is looked at now. */
async function looksAt(
  source: FootageSource,
  moments: readonly number[],
  signal: AbortSignal,
): Promise<readonly Look[]> {
  const key = keyOf(source);
  const looks = looksNear(lookedAt.get(key) ?? [], moments) ?? (await lookAt(source, moments, signal));
  if (!signal.aborted) keepLooks(key, looks);
  return looks;
}

/** Who is seen in the first recording as an edit goes on, in time order. Empty where it cannot be looked at. */
export async function facesOver(
  edl: EDL,
  signal = new AbortController().signal,
): Promise<{ ms: number; faces: Box[] }[]> {
  const [source] = edl.sources;
  if (!source) return [];
  try {
    const looks = await looksAt(source, momentsOf(edl, source.id, true), signal);
    return looks.map(({ ms, face, others = [], partly }) => ({
      ms,
      faces: [face, partly, ...others].flatMap((box) => box ?? []),
    }));
  } catch (error) {
    log.warn(`nobody was looked for under the logo: ${errorMessage(error)}`);
    return [];
  }
}

/**
 * Looks once, and for as long as a busy computer needs. `follows` looks often enough for the frame to go with a face. An
 * edit whose recording cannot be looked at keeps the middle in view, and one whose place was chosen keeps that.
 */
export async function withFocus(
  edl: EDL,
  {
    signal = new AbortController().signal,
    follows = false,
  }: { signal?: AbortSignal; follows?: boolean } = {},
): Promise<EDL> {
  const [source] = edl.sources;
  const { reframe } = edl;
  const isChosen = reframe.path !== undefined;
  if (!source || (reframe.face !== undefined && (isChosen || !follows))) return edl;
  try {
    const moments = momentsOf(edl, source.id, follows && !isChosen);
    const looks = await looksAt(source, moments, signal);
    if (looks.length === 0) return edl;
    const focus = focusOf(looks);
    if (isChosen) return { ...edl, reframe: { ...reframe, face: focus.face } };
    const seen = looks.flatMap(({ ms, face, fullest = 0.5 }, at) => {
      if (face) return [{ ms, ...middleOfHead(face) }];
      return isTurnedAway(looks, at) ? [{ ms, x: fullest, y: 0.5 }] : [];
    });
    const path = follows && { path: focus.face && !focus.others ? seen : [] };
    return { ...edl, reframe: { ...reframe, ...focus, ...path } };
  } catch (error) {
    log.warn(`nobody was looked for in the picture: ${errorMessage(error)}`);
    return edl;
  }
}

/** To which side a picture that lies on the other has to be turned for faces to be seen in it. Null without any. */
export async function uprightTurn(
  edl: EDL,
  signal = new AbortController().signal,
): Promise<QuarterTurn | null> {
  const [source] = edl.sources;
  if (!source) return null;
  const moments = momentsOf(edl, source.id, false);
  const facesAt = async (degrees: QuarterTurn) => {
    const looks = await lookAt({ ...source, turn: turnedBy(source.turn, degrees) }, moments, signal);
    return looks.filter(({ face }) => face).length;
  };
  try {
    const [right, left] = [await facesAt(90), await facesAt(270)];
    return right === left ? null : right > left ? 90 : 270;
  } catch (error) {
    log.warn(`nobody was looked for in the turned picture: ${errorMessage(error)}`);
    return null;
  }
}
