// Nothing calls it yet: the storyboard as a JSON Schema, for whoever checks one outside the program. A test holds the
// example in the prompt "video-core" to it.
import type { SlotSpec, SlotSpecs } from '../../../../shared/video/scenes/slots.ts';
import { STORYBOARD_TEMPLATE_IDS, TEMPLATE_DEFS } from '../../../../shared/video/scenes/templates.ts';
import {
  ENERGIES,
  MODES,
  OVERFLOWS,
  PRESET_IDS,
  PRIORITIES,
  SHAPES,
  STORYBOARD_VERSION,
} from '../../../../shared/video/storyboard.ts';

type JsonSchema = Record<string, unknown>;

const HEX_COLOUR = '^#[0-9a-fA-F]{6}$';
const STRING: JsonSchema = { type: 'string' };
const matching = (pattern: string): JsonSchema => ({ type: 'string', pattern });
const oneOfThese = (values: readonly unknown[]): JsonSchema => ({ enum: values });

function closedObject(properties: JsonSchema, required: readonly string[]): JsonSchema {
  return { type: 'object', properties, required, additionalProperties: false };
}

function fieldsSchema(fields: SlotSpecs): JsonSchema {
  const slots = Object.entries(fields);
  return closedObject(
    Object.fromEntries(slots.map(([name, spec]) => [name, slotSchema(spec)])),
    slots.filter(([, spec]) => !spec.optional).map(([name]) => name),
  );
}

function slotSchema(spec: SlotSpec): JsonSchema {
  switch (spec.kind) {
    case 'text':
      return { type: 'string', maxLength: spec.max };
    case 'word':
      return { type: 'string', maxLength: 40 };
    case 'number':
      return { type: 'number' };
    case 'int':
      return {
        type: 'integer',
        ...(spec.min !== undefined && { minimum: spec.min }),
        ...(spec.max !== undefined && { maximum: spec.max }),
      };
    case 'hex':
      return matching(HEX_COLOUR);
    case 'icon':
      return matching('^[a-z0-9]+(-[a-z0-9]+)*$');
    case 'asset':
      return matching(String.raw`^a\d+$`);
    case 'part':
      return { type: 'array', minItems: 4, maxItems: 4, items: { type: 'number', minimum: 0, maximum: 1 } };
    case 'index':
      return { type: 'integer', minimum: 0 };
    case 'list':
      return { type: 'array', minItems: spec.min, maxItems: spec.max, items: slotSchema(spec.of) };
    case 'group':
      return fieldsSchema(spec.fields);
  }
}

const META: JsonSchema = {
  type: 'object',
  properties: {
    title: STRING,
    lang: STRING,
    dir: oneOfThese(['ltr', 'rtl']),
    format: matching(String.raw`^(9:16|16:9|1:1|4:5|\d{2,5}x\d{2,5})$`),
    target_sec: { type: 'integer', minimum: 3 },
    shape: oneOfThese(SHAPES),
    arc: STRING,
    overflow: oneOfThese(OVERFLOWS),
    next: { type: 'array', items: STRING },
    assumptions: { type: 'array', maxItems: 2, items: STRING },
    not_done: { type: 'array', items: STRING },
  },
  required: ['title', 'lang', 'dir', 'format', 'target_sec', 'shape', 'arc', 'overflow'],
};

const STYLE: JsonSchema = {
  type: 'object',
  properties: {
    preset: oneOfThese(PRESET_IDS),
    mode: oneOfThese(MODES),
    seed: { anyOf: [matching(HEX_COLOUR), { type: 'null' }] },
    energy: oneOfThese(ENERGIES),
    alts: { type: 'array', maxItems: 2, items: oneOfThese(PRESET_IDS) },
  },
  required: ['preset', 'mode', 'energy'],
};

/** @public Nothing calls it yet */
export function storyboardJsonSchema(): JsonSchema {
  const scenes = STORYBOARD_TEMPLATE_IDS.map((id) =>
    closedObject(
      {
        id: STRING,
        t: { const: id },
        p: oneOfThese(PRIORITIES),
        slots: fieldsSchema(TEMPLATE_DEFS[id].slots),
        src: { type: 'array', items: matching(String.raw`^f\d+$`) },
        vo: STRING,
        sec: { type: 'number', exclusiveMinimum: 0 },
      },
      ['id', 't', 'p', 'slots', 'src'],
    ),
  );
  return {
    $schema: 'https://json-schema.org/draft/2020-12/schema',
    $id: 'dorvane://schemas/video-storyboard',
    title: 'Dorvane video storyboard',
    ...closedObject(
      {
        v: { const: STORYBOARD_VERSION },
        meta: META,
        style: STYLE,
        scenes: { type: 'array', minItems: 1, items: { oneOf: scenes } },
      },
      ['v', 'meta', 'style', 'scenes'],
    ),
  };
}
