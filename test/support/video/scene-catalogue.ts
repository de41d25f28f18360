// The scene templates as a model reads them, one entry each, with its slots and their limits: the text of the prompt
// "video-catalog".
import type { ListSlot, SlotSpec, SlotSpecs } from '../../../src/shared/video/scenes/slots.ts';
import { STORYBOARD_TEMPLATE_IDS, TEMPLATE_DEFS } from '../../../src/shared/video/scenes/templates.ts';

type NamedSlot = readonly [name: string, spec: SlotSpec];

const withNote = (what: string, { note }: SlotSpec) => ` (${[what, note].filter(Boolean).join(', ')})`;

function fieldsText(fields: SlotSpecs): string {
  const slots = Object.entries(fields);
  return slots.map(([name, spec], index) => slotText(name, spec, slots[index - 1])).join(', ');
}

function sameShape(first: SlotSpec, second: SlotSpec): boolean {
  const shape = (spec: SlotSpec) => JSON.stringify({ ...spec, optional: undefined });
  return shape(first) === shape(second);
}

function listText({ min, max, of, note }: ListSlot): string {
  const count = min === max ? `[${min}]` : `[${min}–${max}]`;
  const more = note ? `, ${note}` : '';
  if (of.kind === 'text') return `${count}: (${of.max} each${more})`;
  if (of.kind === 'number') return `${count} (${note ?? 'numbers'})`;
  if (of.kind === 'group') return `${count}: {${fieldsText(of.fields)}}${note ? ` (${note})` : ''}`;
  return `${count}: ${slotText('', of).trim()}${more}`;
}

/** `previous` is the slot before it in the same group. */
function slotText(name: string, spec: SlotSpec, previous?: NamedSlot): string {
  const label = spec.optional ? `${name}?` : name;
  switch (spec.kind) {
    case 'text':
      return label + withNote(String(spec.max), spec);
    case 'word':
      return `${label} (${spec.note ?? `one word from ${spec.of}`})`;
    case 'choice':
      return label + withNote(spec.of.map((each) => `"${each}"`).join(' or '), spec);
    case 'hex':
      return label + withNote('#hex', spec);
    case 'icon':
      return label + withNote('lucide', spec);
    case 'asset':
      return label + withNote(`${spec.media} asset id`, spec);
    case 'list':
      return label + listText(spec);
    case 'group': {
      const isRepeat = previous && sameShape(previous[1], spec);
      return `${label}: {${isRepeat ? `same as ${previous[0]}` : fieldsText(spec.fields)}}`;
    }
    default:
      return label + withNote(spec.kind, spec);
  }
}

export function renderCatalog(): string {
  const templates = STORYBOARD_TEMPLATE_IDS.map((id) => {
    const { use, slots, variants } = TEMPLATE_DEFS[id];
    return `${id} — ${use} — ${variants.join(', ')}\n  ${fieldsText(slots)}`;
  });
  const head = `# CATALOG — scene templates
Format: id — use for — variants, then slots (max chars). Max chars are HARD limits: count, and stay under.`;
  return [head, ...templates].join('\n\n');
}
