// Tells which numbers on screen no fact carries.
import { sum } from '../../../../shared/basics/numbers.ts';
import { asList, asRecord, asString, isFiniteNumber } from '../../../../shared/basics/records.ts';
import type { Fact } from '../../../../shared/video/fact.ts';
import { TEMPLATE_DEFS } from '../../../../shared/video/scenes/templates.ts';
import { isCounted, type Storyboard, type StoryboardScene } from '../../../../shared/video/storyboard.ts';
import { numbersIn, sameNumber, UNIT_GOES_ON } from '../facts/numbers.ts';
import { getAt, leaves, type SlotLeaf } from '../storyboard/leaves.ts';
import { hasUnit, numberedPoints, withoutPointNumber } from './counting.ts';
import { namedNumbers, wordNumbers, writtenNumbers } from './word-numbers.ts';

const english = (words: string) => new RegExp(`(?<![a-z])(?:${words})(?!${UNIT_GOES_ON})`, 'i');

/** Words that the bare numbers beside them are counted in. */
const SCALE_HINT: readonly [RegExp, number][] = [
  [english('k|thousands?'), 1e3],
  [english('m|mn|mm|millions?'), 1e6],
  [english('b|bn|billions?'), 1e9],
  [english('t|tn|trillions?'), 1e12],
  [/ألف|آلاف/, 1e3],
  [/مليون|ملايين/, 1e6],
  [/مليار/, 1e9],
];

/** "3 thousand" says nothing of other figures, as "Revenue (£k)" and "in thousands" do. */
const AMOUNT = /\p{N}[\p{N}.,٫٬]*\s*\S*/gu;

/** There an "m" that was read as millions may stand for these. */
const METRES = /\bmet(?:re|er)s?\b/i;

/** Their numbers are times and places, which nobody reads, or a countdown's, which state nothing. */
const UNREAD_NUMBERS: ReadonlySet<string> = new Set(['clip', 'callout', 'caption', 'figure']);
const SCALE_SUFFIX = /^[kmbt]/i;
/** The unit of the number that stands above a text. */
const LEADING_UNIT = /^\s*(?:thousand|million|billion)\b/i;
/** More things than this are not counted at a glance. */
const MAX_IMPLIED = 10;
/** Among more than these nothing is shared out in a video. */
const MOST_SHARING = 100;

/** What any scene of a storyboard may show. */
export interface ExtraNumbers {
  values?: readonly number[];
  /** What people can count in the video: "Four things you need" before a list of four. */
  counts?: readonly number[];
  /** How many points the video may have. */
  places?: number;
  /** Whether it is a list, whose points may be named by their numbers alone. */
  isList?: boolean;
}

export interface AllowedNumbers {
  /** What a number of the scene may match. */
  values: readonly number[];
  /** What it may be multiplied by first. */
  scales: readonly number[];
  /** The numbers of the cited facts alone. */
  strict: readonly number[];
  counts: readonly number[];
  places: number;
  isList: boolean;
}

type Scene = Pick<StoryboardScene, 't' | 'slots' | 'src'>;

export interface UntracedSpot {
  leaf: SlotLeaf;
  numbers: number[];
}

/** The tag of what stands in one column of a table, or follows from it. */
const isColumn = (tag: string) => tag.startsWith('series:');

const numbersOfFacts = new WeakMap<Fact, number[]>();

/** Read once for each fact: every scene of a storyboard asks for them. */
export function factNumbers(fact: Fact): readonly number[] {
  let numbers = numbersOfFacts.get(fact);
  if (!numbers) {
    numbers = [
      ...namedNumbers(fact.text),
      ...writtenNumbers(fact.text),
      ...numbersIn(fact.entity).map(Math.abs),
    ];
    if (fact.value !== undefined) numbers.push(fact.value);
    // After +103%, it is twice as much.
    if (fact.unit === '%' && fact.tags?.includes('computed')) numbers.push(1 + (fact.value ?? 0) / 100);
    numbersOfFacts.set(fact, numbers);
  }
  return numbers;
}

export function sceneScales(scene: Pick<StoryboardScene, 't' | 'slots'>): number[] {
  const texts = leaves(scene).flatMap(({ spec, value }) => (spec.kind === 'text' ? [asString(value)] : []));
  const shown = texts.join(' | ');
  const hinted = SCALE_HINT.filter(([words]) => words.test(shown)).map(([, factor]) => factor);
  return [...new Set([1, ...hinted])];
}

/** "red, green and blue" are 3. */
function enumerated(text: string): number {
  const list = text
    .split(/[;:.]/)
    .find((part) => part.split(/[,،]/).filter((item) => item.trim()).length > 1);
  const items = list?.split(/[,،]|\b(?:and|or)\b|\sو/i) ?? [];
  return items.filter((item) => item.trim()).length;
}

/** "Three products" needs no fact that says 3 when three facts are cited. */
function impliedCounts(cited: readonly Fact[]): number[] {
  const entities = new Set(cited.map(({ entity }) => entity).filter((entity) => entity && entity !== '-'));
  const counts = [cited.length, entities.size, ...cited.map(({ text }) => enumerated(text))];
  return counts.filter((count) => count >= 2 && count <= MAX_IMPLIED);
}

/** What each gets of the numbers of some facts, where another says how many there are: "There are four of us". */
export function sharesIn(totals: readonly Fact[], count: Fact): number[] {
  if (count.kind === 'meta' || count.entity !== '-' || hasUnit(count.text)) return [];
  const sharing = factNumbers(count).filter(
    (number) => Number.isInteger(number) && number > 1 && number <= MOST_SHARING,
  );
  return totals.flatMap(factNumbers).flatMap((total) => sharing.map((many) => total / many));
}

/** What the rows of a column come to that a scene names, and how much of its total that is, if it names that too. */
function sumsOf(cited: readonly Fact[]): number[] {
  const inColumns = cited.filter(({ tags, value }) => tags?.some(isColumn) && value !== undefined);
  const columns = Map.groupBy(inColumns, ({ tags }) => tags?.find(isColumn));
  return [...columns.values()].flatMap((facts) => {
    const rows = facts.filter(({ tags }) => !tags?.includes('computed'));
    const added = sum(rows.map(({ value = 0 }) => value));
    const totals = facts.flatMap(({ text, value }) => (text.startsWith('Total ') && value ? value : []));
    return [...(rows.length > 1 ? [added] : []), ...totals.map((total) => (100 * added) / total)];
  });
}

export function allowedFor(
  scene: Scene,
  facts: readonly Fact[],
  { values: extra = [], counts = [], places = 0, isList = false }: ExtraNumbers = {},
): AllowedNumbers {
  const cited = facts.filter(({ id }) => scene.src.includes(id));
  const strict = cited.flatMap(factNumbers);
  const sums = sumsOf(cited);
  const metas = facts.filter(({ kind }) => kind === 'meta');
  const unitsTold = [...metas, ...cited].map(({ text }) => text.replace(AMOUNT, ' ')).join('\n');
  const inFull = SCALE_HINT.filter(([words]) => words.test(unitsTold)).flatMap(([, factor]) =>
    [...strict, ...sums].map((value) => factor * value),
  );
  const listLengths = Object.values(scene.slots).flatMap((slot) =>
    Array.isArray(slot) ? [slot.length] : [],
  );
  return {
    values: [
      ...strict,
      ...inFull,
      ...metas.flatMap(factNumbers),
      ...extra,
      ...listLengths,
      ...impliedCounts(cited),
      ...cited.flatMap((fact) => sharesIn(cited, fact)),
      ...sums,
    ],
    scales: [...sceneScales(scene), ...(cited.some(({ text }) => METRES.test(text)) ? [1e-6] : [])],
    // A scene that rests on the user's own words names no fact, and their list is numbered too.
    strict: [...strict, ...(cited.length > 0 ? cited : facts).flatMap(({ place }) => place ?? [])],
    counts,
    places,
    isList,
  };
}

export function agreesWithAny(number: number, scales: readonly number[], values: readonly number[]): boolean {
  return scales.some((scale) => values.some((value) => sameNumber(number * scale, value)));
}

/** "Down 6%" states a fact of -5.64%. */
export function agreesWithFall(
  number: number,
  scales: readonly number[],
  values: readonly number[],
): boolean {
  return number > 0 && agreesWithAny(-number, scales, values);
}

/** The numbers that a viewer reads there. */
function spotNumbers(scene: Scene, { path, spec, value }: SlotLeaf): number[] {
  const beside = asRecord(getAt(scene.slots, path.slice(0, -1)));
  if (spec.kind === 'text') {
    const text = asString(value);
    if (spec.isName && !hasUnit(text)) return [];
    const words = isFiniteNumber(beside.value) ? text.replace(LEADING_UNIT, '') : text;
    // "One of the best" counts nothing.
    return [...numbersIn(text), ...wordNumbers(words).filter((number) => number !== 0 && number !== 1)];
  }
  const isNumber = spec.kind === 'number' || spec.kind === 'int';
  const isUnread = UNREAD_NUMBERS.has(scene.t) || (scene.t === 'progress_bar' && path.at(-1) === 'at');
  if (!isNumber || isUnread || !isFiniteNumber(value)) return [];
  const suffix = asString(beside.suffix).trim();
  const scaled = SCALE_SUFFIX.test(suffix) ? numbersIn(`${value}${suffix}`)[0] : undefined;
  return [scaled ?? value];
}

/** A bar may be drawn to any length as long as the label on it is true. */
function isCoveredByDisplay(
  scene: Scene,
  { path, spec }: SlotLeaf,
  isTraced: (n: number) => boolean,
): boolean {
  if (spec.kind !== 'number' || path.length < 2) return false;
  const shown = numbersIn(asRecord(getAt(scene.slots, path.slice(0, -1))).display);
  return shown.length > 0 && shown.every(isTraced);
}

/** The text without the number of its point, which counts nothing. */
function withoutPlace(scene: Scene, leaf: SlotLeaf, { places, isList }: AllowedNumbers): SlotLeaf {
  if (leaf.spec.kind !== 'text') return leaf;
  // Beside a value stands what it amounts to.
  const isAmount = 'value' in asRecord(getAt(scene.slots, leaf.path.slice(0, -1)));
  return { ...leaf, value: withoutPointNumber(asString(leaf.value), places, isList && !isAmount) };
}

export function untracedSpots(scene: Scene, allowed: AllowedNumbers): UntracedSpot[] {
  const isTraced = (number: number) => agreesWithAny(number, allowed.scales, allowed.values);
  return leaves(scene).flatMap((leaf) => {
    const isRank = leaf.path.at(-1) === 'rank';
    // What is drawn as a bar or a line needs its sign.
    const isDrawn = leaf.spec.kind !== 'text' && TEMPLATE_DEFS[scene.t].chart === true;
    const isCount = leaf.spec.kind === 'text' && !hasUnit(asString(leaf.value));
    const isSeen = isCount && scene.t === 'image_focus';
    const passes = (number: number) =>
      isRank
        ? agreesWithAny(number, [1], allowed.strict)
        : isTraced(number) ||
          (!isDrawn && agreesWithFall(number, allowed.scales, allowed.values)) ||
          (isCount && allowed.counts.includes(number)) ||
          (isSeen && Number.isInteger(number) && number > 0 && number <= MAX_IMPLIED);
    const numbers = spotNumbers(scene, withoutPlace(scene, leaf, allowed)).filter(
      (number) => !passes(number),
    );
    if (numbers.length === 0 || (!isRank && isCoveredByDisplay(scene, leaf, isTraced))) return [];
    return [{ leaf, numbers }];
  });
}

export function describeSpots(spots: readonly UntracedSpot[]): string[] {
  return spots.flatMap(({ leaf, numbers }) => numbers.map((number) => `${leaf.path.join('.')}=${number}`));
}

/** Such as "rows.2.value=13"; empty when every number of the scene is traced. */
export function traceNumbers(scene: Scene, facts: readonly Fact[], extra?: ExtraNumbers): string[] {
  return describeSpots(untracedSpots(scene, allowedFor(scene, facts, extra)));
}

export function extraNumbersFor({ meta, scenes }: Storyboard, request = ''): ExtraNumbers {
  const spotlights = scenes.filter(({ t }) => t === 'spotlight').length;
  const points = numberedPoints(
    scenes.flatMap(({ slots }) => Object.values(slots).map((slot) => asString(slot))),
  );
  const values = [
    ...namedNumbers(request),
    ...writtenNumbers(request),
    // "In 4 steps" counts what the video shows.
    ...[spotlights, points].filter((count) => count > 0),
    ...(meta.part ? [meta.part.index, meta.part.total] : []),
  ];
  const slots = scenes.flatMap((scene) => Object.values(scene.slots));
  const lists = slots.map((slot) => asList(slot).length);
  const rows = slots.map((slot) => asString(slot).split('\n').length);
  const alike = [...Map.groupBy(scenes, ({ t }) => t).values()].map(({ length }) => length);
  const counts = [...lists, ...rows, ...alike].filter((count) => count > 1 && count <= MAX_IMPLIED);
  return { values, counts, places: Math.max(scenes.length, ...lists), isList: isCounted(meta.shape) };
}
