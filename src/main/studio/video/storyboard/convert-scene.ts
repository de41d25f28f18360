// Turns a scene into one of another template, with what of its content fits there.
import { asRecord, asString, isRecord, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { LONGEST_NAME, type SlotSpec, type SlotValues } from '../../../../shared/video/scenes/slots.ts';
import { TEMPLATE_DEFS, type TemplateId } from '../../../../shared/video/scenes/templates.ts';
import type { StoryboardScene } from '../../../../shared/video/storyboard.ts';
import { cut } from '../facts/one-line.ts';
import { coerceSlots } from './coerce-slots.ts';
import { leaves } from './leaves.ts';

/** A scene whose slots may not hold what its template asks for. */
type GivenScene = Omit<StoryboardScene, 'slots'> & { slots: UnknownRecord };

interface SceneContent {
  texts: string[];
  items: string[];
}

/** What works for nearly every scene, when none of its siblings does. */
const LAST_RESORTS: readonly TemplateId[] = ['insight', 'title_card', 'chip_row'];

/** What stands around a number says nothing without it. */
const UNITS: ReadonlySet<string> = new Set(['prefix', 'suffix', 'unit']);

/** So does the label of a number that is the scene itself: "98% of buyers come back" must not become "of buyers come back". */
const tellsOfNumber = (t: TemplateId, name: string) =>
  UNITS.has(name) || (TEMPLATE_DEFS[t].count_up === true && name === 'label');

function itemText(t: TemplateId, item: unknown, spec: SlotSpec): string {
  if (typeof item === 'string') return item;
  if (spec.kind !== 'group' || !isRecord(item)) return '';
  const texts = Object.entries(spec.fields).filter(
    ([name, field]) => field.kind === 'text' && !tellsOfNumber(t, name),
  );
  return texts.map(([name]) => asString(item[name])).find(Boolean) ?? '';
}

function contentOf({ t, slots }: GivenScene): SceneContent {
  const content: SceneContent = { texts: [], items: [] };
  for (const [name, spec] of Object.entries(TEMPLATE_DEFS[t].slots)) {
    const value = slots[name];
    if (tellsOfNumber(t, name)) continue;
    if (spec.kind === 'text' && typeof value === 'string') content.texts.push(value);
    else if (spec.kind === 'group') content.items.push(asString(asRecord(value).label));
    else if (spec.kind === 'list' && Array.isArray(value))
      content.items.push(...value.map((item) => itemText(t, item, spec.of)));
  }
  return { texts: content.texts.filter(Boolean), items: content.items.filter(Boolean) };
}

type Conversion = (content: SceneContent) => SlotValues;

/** Too little content leaves a slot empty, or a list short, which the slot check then refuses. */
const CONVERSIONS: Partial<Record<TemplateId, Conversion>> = {
  hook_headline: ({ texts, items }) => ({ headline: cut(texts[0] ?? items[0], 42) }),
  insight: ({ texts, items }) => ({ statement: cut(texts.slice(0, 2).join(' — ') || items[0], 70) }),
  title_card: ({ texts, items }) => ({
    title: cut(texts[0] ?? items[0], 40),
    ...(texts[1] && { sub: cut(texts[1], 60) }),
  }),
  chip_row: ({ texts, items }) => ({
    headline: cut(texts[0] && texts[0] !== items[0] ? texts[0] : items.join(', '), 36),
    chips: items.slice(0, 5).map((item) => cut(item, 16)),
  }),
  index_list: ({ texts, items }) => ({
    title: cut(texts[0] ?? items[0], 32),
    items: items.slice(0, 5).map((item) => ({ text: cut(item, 30) })),
  }),
  bullets: ({ texts, items }) => ({
    title: cut(texts[0] ?? items[0], 40),
    points: items.slice(0, 8).map((item) => cut(item, 60)),
  }),
  spotlight: ({ texts }) => ({ name: cut(texts[0], LONGEST_NAME), strength: cut(texts[1], 48) }),
  grid_wall: ({ texts, items }) => ({
    title: cut(texts[0], 32),
    tiles: items.slice(0, 24).map((item) => ({ name: cut(item, LONGEST_NAME) })),
  }),
  process_steps: ({ texts, items }) => ({
    title: cut(texts[0] ?? items[0], 32),
    steps: items.slice(0, 5).map((item) => ({ label: cut(item, 18) })),
  }),
};

/** Null when the template takes no such content, or the scene has too little of it. */
export function convertScene(scene: GivenScene, template: TemplateId): StoryboardScene | null {
  const wanted = CONVERSIONS[template]?.(contentOf(scene));
  const { slots } = wanted ? coerceSlots(template, wanted) : {};
  return slots ? { ...scene, t: template, slots } : null;
}

/** A list of texts that is too short for its template, as plain points. Null when they would not say all of it. */
export function asPoints(scene: GivenScene): StoryboardScene | null {
  const points = convertScene(scene, 'bullets');
  if (!points) return null;
  const shown = new Set(leaves(points).map(({ value }) => value));
  const isWhole = leaves(scene).every(({ spec, value }) => spec.kind === 'icon' || shown.has(value));
  return isWhole ? points : null;
}

export interface SwapRules {
  exclude?: TemplateId;
  /** Leaves out the templates that show numbers. */
  withoutNumbers?: boolean;
}

/** Whether it is a comparison that says something only in the points of its two sides. */
const isAllPoints = ({ t, slots }: StoryboardScene) =>
  Object.entries(TEMPLATE_DEFS[t].slots).every(
    ([name, spec]) => spec.kind === 'group' || slots[name] === undefined,
  );

/** The first sibling that the scene can become. */
export function swapToSibling(
  scene: StoryboardScene,
  { exclude, withoutNumbers }: SwapRules = {},
): StoryboardScene | null {
  // Two headings would be left.
  if (withoutNumbers && isAllPoints(scene)) return null;
  const siblings = TEMPLATE_DEFS[scene.t].siblings.filter(
    (id) => !(withoutNumbers && TEMPLATE_DEFS[id].numeric),
  );
  const others = LAST_RESORTS.filter((id) => id !== scene.t);
  for (const template of [...siblings, ...others]) {
    const converted = template === exclude ? null : convertScene(scene, template);
    if (converted) return converted;
  }
  return null;
}
