// Reaches every filled slot of a scene, however deep it lies in lists and groups.
import { asList, asRecord, asString } from '../../../../shared/basics/records.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import type {
  GroupSlot,
  ListSlot,
  SlotSpec,
  SlotValue,
  SlotValues,
} from '../../../../shared/video/scenes/slots.ts';
import { TEMPLATE_DEFS } from '../../../../shared/video/scenes/templates.ts';
import type { StoryboardScene } from '../../../../shared/video/storyboard.ts';

/** Of the first words that a scene shows. */
const FIRST_MAX = 40;

/** Slot names and list positions, from the scene's slots down. */
export type SlotPath = readonly (string | number)[];

export interface SlotLeaf {
  path: SlotPath;
  spec: Exclude<SlotSpec, ListSlot | GroupSlot>;
  value: unknown;
}

function leavesOf(value: unknown, spec: SlotSpec, path: SlotPath): SlotLeaf[] {
  if (value === undefined || value === null) return [];
  if (spec.kind === 'list')
    return asList(value).flatMap((item, position) => leavesOf(item, spec.of, [...path, position]));
  if (spec.kind !== 'group') return [{ path, spec, value }];
  const values = asRecord(value);
  return Object.entries(spec.fields).flatMap(([name, field]) =>
    leavesOf(values[name], field, [...path, name]),
  );
}

/** In the template's order. */
export function leaves({ t, slots }: Pick<StoryboardScene, 't'> & { slots: object }): SlotLeaf[] {
  return leavesOf(slots, { kind: 'group', fields: TEMPLATE_DEFS[t].slots }, []);
}

/** The first words that a scene shows, for whoever has to know it again. */
export function firstText({ slots }: Pick<StoryboardScene, 'slots'>): string {
  return cutText(asString(Object.values(slots).find((value) => typeof value === 'string')), FIRST_MAX);
}

/** The value at a path; undefined when a step is missing. */
export function getAt(slots: SlotValues, path: SlotPath): SlotValue | undefined {
  let value: SlotValue | undefined = slots;
  for (const step of path) {
    if (typeof value !== 'object') return undefined;
    value = Array.isArray(value) ? value[Number(step)] : value[step];
  }
  return value;
}

/** Sets the value, or takes the slot out when it is undefined. Does nothing when the path leads nowhere. */
export function setAt(slots: SlotValues, path: SlotPath, value: SlotValue | undefined): void {
  const step = path.at(-1);
  const holder = getAt(slots, path.slice(0, -1));
  if (step === undefined || typeof holder !== 'object') return;
  if (Array.isArray(holder)) holder.splice(Number(step), 1, ...(value === undefined ? [] : [value]));
  else if (value === undefined) delete holder[step];
  else holder[step] = value;
}
