// Nothing calls it yet: fuses the words that a model read off the screen with the controls that the window publishes,
// into named regions that say how sure we are of each. Pure. Boxes are in pixels of the picture.
import { clamp } from '../../../../shared/basics/numbers.ts';
import { asList, asRecord, asTrimmed, parseJson } from '../../../../shared/basics/records.ts';
import type { Point, Size } from '../../../../shared/geometry/rect.ts';
import { num } from '../../../agent/tools/arguments.ts';

const REGION_TTL_MS = 1200;
const FUSED_CEILING = 0.98;
/** What two sources gain by agreeing. */
const AGREEMENT_BONUS = 0.15;
/** The least likeness of two names, and the least overlap of two boxes, for them to be the same thing. */
const NAME_FLOOR = 0.5;
const BOX_FLOOR = 0.25;
const UNNAMED_WEIGHT = 0.6;
/** Words alone never reach the confidence that a click needs. */
const WORDS_ALONE = { ceiling: 0.9, weight: 0.8 };
const NAME_WEIGHT = 0.7;

const TREE_ALONE = {
  placed: { confidence: 0.7, why: 'the tree reported it, but nothing on screen confirms the position' },
  unplaced: { confidence: 0.55, why: 'the tree reported it with no position at all' },
};

export interface FrameBox extends Size {
  left: number;
  top: number;
}

export interface ScreenWord {
  text: string;
  box: FrameBox;
  confidence: number;
}

export interface TreeNode {
  ref: number;
  name: string;
  role: string;
  box: FrameBox | null;
  enabled: boolean;
}

export interface ScreenRegion {
  label: string;
  role: string;
  box: FrameBox;
  confidence: number;
  from: 'fused' | 'tree' | 'ocr';
  /** The control behind it. */
  ref: number | null;
  expiresAt: number;
  why: string;
}

type Sighting = Omit<ScreenRegion, 'expiresAt'>;

const NO_BOX: FrameBox = { left: 0, top: 0, width: 0, height: 0 };

const areaOf = ({ width, height }: Size) => Math.max(0, width) * Math.max(0, height);
const wordsOf = (text: string) =>
  text
    .toLowerCase()
    .replaceAll('&', '')
    .match(/[\p{L}\p{M}\p{Nd}]+/gu) ?? [];

/** The first of those that score highest. */
function best<Scored extends { score: number }>(candidates: Scored[]): Scored | undefined {
  return candidates.toSorted((one, other) => other.score - one.score)[0];
}

export function centre({ left, top, width, height }: FrameBox): Point {
  return { x: Math.round(left + width / 2), y: Math.round(top + height / 2) };
}

/** Intersection over union. */
function overlap(one: FrameBox, other: FrameBox): number {
  const shared = areaOf({
    width: Math.min(one.left + one.width, other.left + other.width) - Math.max(one.left, other.left),
    height: Math.min(one.top + one.height, other.top + other.height) - Math.max(one.top, other.top),
  });
  return shared > 0 ? shared / (areaOf(one) + areaOf(other) - shared) : 0;
}

/** The share of their words that two texts have in common. */
function similar(one: string, other: string): number {
  const [words, otherWords] = [wordsOf(one), wordsOf(other)];
  const shared = new Set(words).intersection(new Set(otherWords)).size;
  return shared > 0 ? (2 * shared) / (words.length + otherWords.length) : 0;
}

function wordOver(label: string, box: FrameBox, words: Iterable<ScreenWord>) {
  return best(
    [...words].flatMap((word) => {
      const [covered, alike] = [overlap(box, word.box), similar(label, word.text)];
      if (covered < BOX_FLOOR || (label && alike < NAME_FLOOR)) return [];
      return { word, score: label ? (covered + alike) / 2 : covered * UNNAMED_WEIGHT };
    }),
  );
}

/** Takes the word that it fuses with out of `freeWords`. */
function sightNode({ name, role, box, ref }: TreeNode, freeWords: Set<ScreenWord>): Sighting[] {
  const match = box && wordOver(name.trim(), box, freeWords);
  const label = name.trim() || match?.word.text.trim();
  if (!label) return [];
  if (!match) {
    const standing = box && areaOf(box) > 0 ? TREE_ALONE.placed : TREE_ALONE.unplaced;
    return [{ label, role, ref, box: box ?? NO_BOX, from: 'tree', ...standing }];
  }
  const { word, score } = match;
  freeWords.delete(word);
  const confidence = Math.min(FUSED_CEILING, (score + word.confidence) / 2 + AGREEMENT_BONUS);
  const why = `the tree calls it "${label}" and the same words are on screen there`;
  return [{ label, role, ref, box: word.box, from: 'fused', confidence, why }];
}

function sightWord({ text, box, confidence }: ScreenWord): Sighting {
  return {
    label: text.trim(),
    role: 'text',
    ref: null,
    box,
    from: 'ocr',
    confidence: Math.min(WORDS_ALONE.ceiling, confidence) * WORDS_ALONE.weight,
    why: 'read off the screen, with nothing in the accessibility tree behind it',
  };
}

/** The surest first. */
export function fuse(
  nodes: readonly TreeNode[],
  words: readonly ScreenWord[],
  now = Date.now(),
  ttlMs = REGION_TTL_MS,
): ScreenRegion[] {
  const freeWords = new Set(words.filter(({ text }) => text.trim()));
  const controls = nodes.flatMap((node) => sightNode(node, freeWords));
  return [...controls, ...[...freeWords].map(sightWord)]
    .map((sighting) => ({ ...sighting, expiresAt: now + Math.max(0, ttlMs) }))
    .sort((one, other) => other.confidence - one.confidence);
}

export function fresh(region: ScreenRegion, now: number): boolean {
  return now < region.expiresAt;
}

export function findRegion(regions: readonly ScreenRegion[], name: string, now: number): ScreenRegion | null {
  const candidates = regions.flatMap((region) => {
    const alike = similar(region.label, name);
    if (!fresh(region, now) || alike < NAME_FLOOR) return [];
    return { region, score: NAME_WEIGHT * alike + (1 - NAME_WEIGHT) * region.confidence };
  });
  return best(candidates)?.region ?? null;
}

/** The runs of text in the reader's answer, less those that cannot be in the picture. */
export function readRuns(answer: string, picture: Size): ScreenWord[] {
  return asList(asRecord(parseJson(answer)).text)
    .map(asRecord)
    .map((run) => ({
      text: asTrimmed(run.t),
      box: { left: num(run.l, -1), top: num(run.o, -1), width: num(run.w, 0), height: num(run.h, 0) },
      confidence: clamp(num(run.c, 0.5), 0, 1),
    }))
    .filter(({ text, box }) => {
      const startsInside =
        box.left >= 0 && box.left < picture.width && box.top >= 0 && box.top < picture.height;
      return text && startsInside && areaOf(box) > 0;
    });
}
