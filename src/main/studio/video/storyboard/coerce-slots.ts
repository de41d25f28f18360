// Fits what a model put into a scene's slots to the template, keeping what can be kept.
import { westernDigits } from '../../../../shared/language/arabic.ts';
import {
  asList,
  asRecord,
  isFiniteNumber,
  isRecord,
  toText,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { collapseInLines } from '../../../../shared/text/strings.ts';
import { normalizeHex } from '../../../../shared/video/colour/oklch.ts';
import type { VideoAsset } from '../../../../shared/video/project.ts';
import type {
  ListSlot,
  SlotSpec,
  SlotSpecs,
  SlotValue,
  SlotValues,
} from '../../../../shared/video/scenes/slots.ts';
import { TEMPLATE_DEFS, type TemplateId } from '../../../../shared/video/scenes/templates.ts';
import { normalizeNumber } from '../facts/numbers.ts';

/** Undefined leaves the asset of a slot as it is, for a scene that was checked before. */
type Assets = readonly Pick<VideoAsset, 'id' | 'kind'>[] | undefined;

export type CoercedSlots = { slots: SlotValues; error?: undefined } | { slots?: undefined; error: string };

/** "strip" leaves the slot out; "fail" refuses whatever holds it. */
type Outcome = { state: 'ok'; value: SlotValue } | { state: 'strip' | 'fail'; reason: string };

const ok = (value: SlotValue): Outcome => ({ state: 'ok', value });
const strip = (reason: string): Outcome => ({ state: 'strip', reason });
const fail = (reason: string): Outcome => ({ state: 'fail', reason });

const LIST_SEPARATOR = /[,،;·]/;
const LATIN_WORD = /[a-z]+/gi;
const NUMBER_SCALE = /\d[\d.,\s]*(?:k|m|b|bn|million|billion|thousand)$/i;

/** A number, or a text that is one; NaN for anything else. */
export function readNumber(value: unknown): number {
  if (typeof value === 'string') return value.trim() === '' ? NaN : Number(value);
  return isFiniteNumber(value) ? value : NaN;
}

/** "BarChart3" gives "bar-chart-3". */
export function kebab(text: string): string {
  return text
    .trim()
    .replace(/([a-z\d])(?=[A-Z])/g, '$1-')
    .replace(/([a-z])(?=\d)/gi, '$1-')
    .replace(/[\s_]+/g, '-')
    .replace(/[^a-z\d-]/gi, '')
    .replace(/-+/g, '-')
    .replace(/^-|-$/g, '')
    .toLowerCase();
}

/** "$1.2bn" gives 1200000000. Words beside the number, as in "about 5", make it no number. */
function coerceNumber(value: unknown): Outcome {
  if (isFiniteNumber(value)) return ok(value);
  const text = typeof value === 'string' ? westernDigits(value.trim()) : '';
  const [word, another] = [...text.matchAll(LATIN_WORD)];
  const isPlain = !word || (!another && NUMBER_SCALE.test(text.slice(0, word.index + word[0].length)));
  const number = isPlain && /\d/.test(text) ? normalizeNumber(text) : null;
  return number === null ? fail('not a number') : ok(number);
}

function coerceText(value: unknown): Outcome {
  if (isFiniteNumber(value)) return ok(String(value));
  if (typeof value !== 'string') return fail('not text');
  const text = collapseInLines(value);
  return text ? ok(text) : fail('empty');
}

function coerceWord(value: unknown, sibling: unknown, of: string): Outcome {
  if (typeof value !== 'string') return strip('accent is not a word');
  const word = value.trim();
  const occurs = typeof sibling === 'string' && sibling.toLowerCase().includes(word.toLowerCase());
  return word && occurs ? ok(word) : strip(`accent "${word}" is not in ${of}`);
}

function coerceInt(value: unknown, min = -Infinity, max = Infinity): Outcome {
  const number = Math.round(readNumber(typeof value === 'string' ? value.trim().replace(/^#/, '') : value));
  if (Number.isNaN(number)) return fail('not a whole number');
  return number < min || number > max ? fail('out of range') : ok(number);
}

function coerceAsset(value: unknown, media: VideoAsset['kind'], assets: Assets): Outcome {
  const id = toText(value).trim().toLowerCase();
  if (!assets) return ok(id);
  const asset = assets.find((candidate) => candidate.id === id);
  if (!asset) return fail(`asset ${id} is not in ASSETS`);
  return asset.kind === media ? ok(id) : fail(`asset ${id} is not a ${media}`);
}

/** Of each side of a picture, at least. */
const LEAST_PART = 0.02;

function coercePart(value: unknown): Outcome {
  const ends = Array.isArray(value) ? value.map(readNumber) : [];
  const [left = NaN, top = NaN, right = NaN, bottom = NaN] = ends;
  const isPart =
    Math.min(left, top) >= 0 &&
    Math.max(right, bottom) <= 1 &&
    Math.min(right - left, bottom - top) >= LEAST_PART;
  return isPart ? ok([left, top, right, bottom]) : strip('no part of a picture');
}

function coerceIndex(value: unknown, sibling: unknown): Outcome {
  const position = readNumber(value);
  const isInList =
    Array.isArray(sibling) && Number.isInteger(position) && position >= 0 && position < sibling.length;
  return isInList ? ok(position) : strip('index out of range');
}

function coerceList(value: unknown, { of, min, max }: ListSlot, assets: Assets): Outcome {
  const items = typeof value === 'string' && of.kind === 'text' ? value.split(LIST_SEPARATOR) : value;
  if (!Array.isArray(items)) return fail('not a list');
  const itemSpec = { ...of, optional: undefined };
  const kept = items.flatMap((item: unknown) => {
    const outcome = coerce(item, itemSpec, {}, assets);
    return outcome.state === 'ok' ? [outcome.value] : [];
  });
  return kept.length < min ? fail(`needs ${min}–${max} items, has ${kept.length}`) : ok(kept.slice(0, max));
}

function coerceFields(values: UnknownRecord, fields: SlotSpecs, assets: Assets): CoercedSlots {
  const slots: SlotValues = {};
  for (const [name, spec] of Object.entries(fields)) {
    const outcome = coerce(values[name], spec, { ...values, ...slots }, assets);
    if (outcome.state === 'fail') return { error: `${name}: ${outcome.reason}` };
    if (outcome.state === 'ok') slots[name] = outcome.value;
  }
  return { slots };
}

function coerceGroup(value: unknown, fields: SlotSpecs, assets: Assets): Outcome {
  if (!isRecord(value)) return fail('not an object');
  const { slots, error } = coerceFields(value, fields, assets);
  return slots ? ok(slots) : fail(error);
}

function coercePresent(value: unknown, spec: SlotSpec, siblings: UnknownRecord, assets: Assets): Outcome {
  switch (spec.kind) {
    case 'text':
      return coerceText(value);
    case 'word':
      return coerceWord(value, siblings[spec.of], spec.of);
    case 'number':
      return coerceNumber(value);
    case 'int':
      return coerceInt(value, spec.min, spec.max);
    case 'choice':
      return typeof value === 'string' && spec.of.includes(value) ? ok(value) : strip('no such choice');
    case 'hex': {
      const colour = normalizeHex(value);
      return colour ? ok(colour) : strip('not a #hex colour');
    }
    case 'icon': {
      if (typeof value !== 'string') return strip('icon is not a name');
      const name = kebab(value);
      return name ? ok(name) : strip('empty icon');
    }
    case 'asset':
      return coerceAsset(value, spec.media, assets);
    case 'part':
      return coercePart(value);
    case 'index':
      return coerceIndex(value, siblings[spec.of]);
    case 'list':
      return coerceList(value, spec, assets);
    case 'group':
      return coerceGroup(value, spec.fields, assets);
  }
}

function coerce(value: unknown, spec: SlotSpec, siblings: UnknownRecord, assets: Assets): Outcome {
  if (value === undefined || value === null || value === '')
    return spec.optional ? strip('missing') : fail('missing');
  const outcome = coercePresent(value, spec, siblings, assets);
  return outcome.state === 'fail' && spec.optional ? strip(outcome.reason) : outcome;
}

/** Text limits are not held here: the checks have longer texts rewritten. */
export function coerceSlots(template: TemplateId, slots: unknown, assets?: Assets): CoercedSlots {
  const { slots: specs, isWhole } = TEMPLATE_DEFS[template];
  const values = asRecord(slots);
  for (const [name, spec] of Object.entries(specs)) {
    const { length } = asList(values[name]);
    // A chart of the first months would mark the highest of those as the highest of the year.
    if (isWhole && spec.kind === 'list' && length > spec.max)
      return { error: `${name}: at most ${spec.max} items, has ${length}` };
  }
  return coerceFields(values, specs, assets);
}
