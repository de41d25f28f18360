// Holds the numbers of a scene to the facts: cites the fact that carries one, or takes out what none carries.
import type { Fact } from '../../../../shared/video/fact.ts';
import type { SlotValues } from '../../../../shared/video/scenes/slots.ts';
import { TEMPLATE_DEFS } from '../../../../shared/video/scenes/templates.ts';
import type { StoryboardScene } from '../../../../shared/video/storyboard.ts';
import { coerceSlots } from '../storyboard/coerce-slots.ts';
import { setAt, type SlotPath } from '../storyboard/leaves.ts';
import { swapToSibling } from '../storyboard/convert-scene.ts';
import {
  agreesWithAny,
  agreesWithFall,
  allowedFor,
  describeSpots,
  factNumbers,
  sceneScales,
  sharesIn,
  traceNumbers,
  untracedSpots,
  type ExtraNumbers,
  type UntracedSpot,
} from './trace-numbers.ts';

export interface NumberRepair {
  /** Null when the scene cannot be saved. */
  scene: StoryboardScene | null;
  /** What was done, in words. */
  notes: string[];
}

/** The facts from which a number follows, the fewest that do. Of a share, a scene that names facts must name one. */
function carriersOf(
  number: number,
  scales: readonly number[],
  facts: readonly Fact[],
  src: readonly string[],
): readonly Fact[] {
  const carrier =
    facts.find((fact) => agreesWithAny(number, scales, factNumbers(fact))) ??
    facts.find((fact) => agreesWithFall(number, scales, factNumbers(fact)));
  if (carrier) return [carrier];
  for (const count of facts) {
    const total = facts.find(
      (fact) =>
        (src.length === 0 || src.includes(fact.id) || src.includes(count.id)) &&
        agreesWithAny(number, scales, sharesIn([fact], count)),
    );
    if (total) return [total, count];
  }
  return [];
}

function citeCarriers(
  scene: StoryboardScene,
  facts: readonly Fact[],
  spots: readonly UntracedSpot[],
): { scene: StoryboardScene; notes: string[] } {
  const src = [...scene.src];
  const notes: string[] = [];
  const scales = sceneScales(scene);
  for (const number of spots.flatMap(({ numbers }) => numbers)) {
    for (const { id } of carriersOf(number, scales, facts, scene.src)) {
      if (src.includes(id)) continue;
      src.push(id);
      notes.push(`cited ${id} for ${number}`);
    }
  }
  return { scene: { ...scene, src }, notes };
}

/** The path of the innermost list item that holds the leaf. */
function itemHolding(path: SlotPath): SlotPath | null {
  const position = path.findLastIndex((step) => typeof step === 'number');
  return position < 0 ? null : path.slice(0, position + 1);
}

/** The slots without the untraced numbers; null when one of them cannot be spared. */
function prune(scene: StoryboardScene, spots: readonly UntracedSpot[]): SlotValues | null {
  const { isWhole } = TEMPLATE_DEFS[scene.t];
  const slots = structuredClone(scene.slots);
  const items = new Map<string, SlotPath>();
  for (const { leaf } of spots) {
    const item = itemHolding(leaf.path);
    if (item ? isWhole : !leaf.spec.optional) return null;
    if (!item) setAt(slots, leaf.path, undefined);
    else items.set(item.join('.'), item);
  }
  // From the end, so that the other positions still hold.
  const lastFirst = [...items.values()].toSorted(
    (first, second) => Number(second.at(-1)) - Number(first.at(-1)),
  );
  for (const item of lastFirst) setAt(slots, item, undefined);
  return coerceSlots(scene.t, slots).slots ?? null;
}

export function repairNumbers(
  given: StoryboardScene,
  facts: readonly Fact[],
  extra: ExtraNumbers,
): NumberRepair {
  const found = untracedSpots(given, allowedFor(given, facts, extra));
  if (found.length === 0) return { scene: given, notes: [] };
  const { scene, notes } = citeCarriers(given, facts, found);
  const spots = untracedSpots(scene, allowedFor(scene, facts, extra));
  if (spots.length === 0) return { scene, notes };

  const isTraced = (candidate: StoryboardScene) => traceNumbers(candidate, facts, extra).length === 0;
  const untraced = describeSpots(spots).join(', ');
  const slots = prune(scene, spots);
  if (slots && isTraced({ ...scene, slots }))
    return { scene: { ...scene, slots }, notes: [...notes, `removed untraced numbers ${untraced}`] };

  // The names of a chart's points say nothing by themselves.
  const swapped = TEMPLATE_DEFS[scene.t].isWhole ? null : swapToSibling(scene, { withoutNumbers: true });
  if (swapped && isTraced(swapped)) {
    const note = `swapped ${scene.t} → ${swapped.t}: ${untraced} not in FACTS`;
    return { scene: swapped, notes: [...notes, note] };
  }
  return { scene: null, notes: [...notes, `dropped: ${untraced} not in FACTS`] };
}
