// Finds texts that are too long, hyped or stale, and rewrites them: with a model's words, or else by rule.
import { trimStartOf } from '../../../../shared/text/spacing.ts';
import { collapseSpaces, escapeRegExp, upperFirst } from '../../../../shared/text/strings.ts';
import { isGiven } from '../../../../shared/video/given-text.ts';
import type { TextSlot } from '../../../../shared/video/scenes/slots.ts';
import type { Storyboard, StoryboardScene } from '../../../../shared/video/storyboard.ts';
import { cut } from '../facts/one-line.ts';
import { coerceSlots } from '../storyboard/coerce-slots.ts';
import { leaves, setAt, type SlotLeaf, type SlotPath } from '../storyboard/leaves.ts';

const HYPE_WORDS = ['revolutionary', 'game-changer', 'game changer', 'unlock', 'dive in', 'dive into'];
/** What is a little longer than it should be stands in smaller letters, or on one more line. A unit has no room for that. */
const FITS_STILL = { share: 1.4, from: 10 };
/** A sentence stands without these. */
const DROPPABLE_WORDS = ['revolutionary', 'game-changing', 'groundbreaking', 'cutting-edge'];
const DEAD_OPENERS = /^(?:in this video|let['’]?s talk about|today we|في هذا الفيديو)/i;
const AFTER_OPENER = /[\s,:—–-]/;
const SPOKEN_START = /^(?:we|i|you)(?:['’]ll)?\s+(?:(?:will|are going to)\s+)?/i;

export interface RewriteRequest {
  /** The scene's id and the slot's path, joined by dots. */
  key: string;
  sceneId: string;
  path: SlotPath;
  max: number;
  text: string;
  why: 'too long' | 'banned word' | 'dead opener';
  /** The banned words that were found. */
  words?: string[];
  /** Whether the slot may be left out. */
  optional?: true;
}

type TextLeaf = SlotLeaf & { spec: TextSlot; value: string };

function isTextLeaf(leaf: SlotLeaf): leaf is TextLeaf {
  return leaf.spec.kind === 'text' && typeof leaf.value === 'string';
}

/** Each word with a pattern that finds it, but not inside a longer word. */
type BannedWords = ReadonlyMap<string, RegExp>;

const wholeWord = (word: string) => new RegExp(`(?<!\\p{L})${escapeRegExp(word)}(?!\\p{L})`, 'giu');

export function bannedPatterns(banned: readonly string[]): BannedWords {
  const words = [...HYPE_WORDS, ...banned].map((word) => word.toLowerCase()).filter(Boolean);
  return new Map(words.map((word) => [word, wholeWord(word)]));
}

function requestFor(
  { id }: StoryboardScene,
  { path, spec, value }: TextLeaf,
  reason: Pick<RewriteRequest, 'why' | 'max' | 'words'>,
): RewriteRequest {
  const key = [id, ...path].join('.');
  return { key, sceneId: id, path, text: value, ...reason, ...(spec.optional && { optional: true }) };
}

interface Place {
  /** In the first scene. */
  isFirst: boolean;
  /** What the user gave word for word is shown so, in smaller type or on more lines where it is long. */
  request: string;
}

function faultOf(
  text: string,
  max: number,
  words: readonly string[],
  { isFirst, request }: Place,
): RewriteRequest['why'] | null {
  const isOwn = isGiven(text, request);
  const most = max < FITS_STILL.from ? max : FITS_STILL.share * max;
  if (!isOwn && text.length > most) return 'too long';
  // The brand's own words to avoid are the user's too.
  if (words.some((word) => !isOwn || !HYPE_WORDS.includes(word))) return 'banned word';
  return isFirst && !isOwn && DEAD_OPENERS.test(text.trim()) ? 'dead opener' : null;
}

/** The texts of a scene that should be reworded. */
export function wordingFaults(scene: StoryboardScene, banned: BannedWords, place: Place): RewriteRequest[] {
  return leaves(scene)
    .filter(isTextLeaf)
    .flatMap((leaf) => {
      const { value, spec } = leaf;
      const words = [...banned].filter(([, pattern]) => value.search(pattern) >= 0).map(([word]) => word);
      const { longest: max = spec.max } = spec;
      const why = faultOf(value, max, words, place);
      return why ? [requestFor(scene, leaf, { why, max, ...(words.length > 0 && { words }) })] : [];
    });
}

/** "In this video, we will explain pricing" gives "Explain pricing". */
function removeOpener(text: string): string {
  const rest = trimStartOf(text.trim().replace(DEAD_OPENERS, ''), AFTER_OPENER);
  return upperFirst(rest.replace(SPOKEN_START, '').trim());
}

/** `clean` says that a sentence still stands without them. */
function removeWords(text: string, words: readonly string[]): { text: string; clean: boolean } {
  let left = text;
  let clean = true;
  for (const word of words) {
    const without = left.replace(wholeWord(word), '');
    if (without !== left && !DROPPABLE_WORDS.includes(word)) clean = false;
    left = without;
  }
  const tidy = collapseSpaces(left).replace(/ (?=[,.!?])/g, '');
  return { text: tidy, clean: clean && tidy !== '' };
}

/** A suffix of six characters has no room for "million", and "millio" is no word. */
const SHORT_SCALES: ReadonlyMap<string, string> = new Map([
  ['thousand', 'K'],
  ['million', 'M'],
  ['billion', 'B'],
  ['trillion', 'T'],
]);

/** Null when the text can neither be kept nor spared from its sentence. */
function rewritten(request: RewriteRequest, answer: string | undefined): string | null {
  const { text, why, words = [] } = request;
  const offered = collapseSpaces(answer ?? '');
  const isBanned = words.some((word) => offered.toLowerCase().includes(word));
  const reworded = (!isBanned && offered) || (why === 'dead opener' && removeOpener(text));
  if (reworded) return reworded;
  if (words.length === 0) return text;
  const removal = removeWords(text, words);
  return removal.clean ? removal.text : null;
}

/** `answers` are a model's new texts by the requests' keys. Without one, the rules here do what they can. */
export function applyRewrites(
  given: Storyboard,
  rewrites: readonly RewriteRequest[],
  answers: ReadonlyMap<string, string> = new Map(),
): Storyboard {
  const storyboard = structuredClone(given);
  const dropped = new Set<StoryboardScene>();
  for (const request of rewrites) {
    const { key, sceneId, path, max, optional, words = [] } = request;
    const scene = storyboard.scenes.find(({ id }) => id === sceneId);
    if (!scene) continue;
    let text = rewritten(request, answers.get(key));
    if (text === null && optional) {
      setAt(scene.slots, path, undefined);
      continue;
    }
    if (text === null && scene.p !== 1) {
      dropped.add(scene);
      continue;
    }
    text ??= removeWords(request.text, words).text || request.text;
    if (text.length > max) text = SHORT_SCALES.get(text.toLowerCase().replace(/s$/, '')) ?? cut(text, max);
    setAt(scene.slots, path, text);
  }
  const scenes = storyboard.scenes
    .filter((scene) => !dropped.has(scene))
    .map((scene) => ({ ...scene, slots: coerceSlots(scene.t, scene.slots).slots ?? scene.slots }));
  return { ...storyboard, scenes };
}
