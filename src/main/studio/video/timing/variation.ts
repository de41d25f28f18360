// Makes neighbouring scenes look different, and the same video look the same each time.
import { isOneOf } from '../../../../shared/basics/records.ts';
import { fnv1a } from '../../../../shared/text/hash.ts';
import type { BrandKit } from '../../../../shared/video/brand-kit.ts';
import { TEMPLATE_DEFS } from '../../../../shared/video/scenes/templates.ts';
import type { StoryboardScene } from '../../../../shared/video/storyboard.ts';
import type { SceneVariation } from '../../../../shared/video/timeline.ts';
import { goesOn } from './scene-timing.ts';

const ENTRANCES = ['left', 'right', 'bottom'] as const;
const WATERMARKS = ['tr', 'bl', 'center', 'tl', 'br'] as const;

/** The choice that the number falls on, or the next one when the scene before has it. */
function choose<T>(choices: readonly [T, ...T[]], number: number, before: T | undefined): T {
  const at = number % choices.length;
  const chosen = choices[at] ?? choices[0];
  return chosen === before ? (choices[(at + 1) % choices.length] ?? choices[0]) : chosen;
}

type VariedScene = Pick<StoryboardScene, 't' | 'slots' | 'variant'>;

/** The plan is taken at its word, and a brand kit where that leaves neighbours different. */
function variantOf(
  { t, variant }: VariedScene,
  hash: number,
  before: string | undefined,
  brand?: BrandKit | null,
): string {
  const { variants } = TEMPLATE_DEFS[t];
  if (isOneOf(variant, variants)) return variant;
  const preferred = variants.indexOf(brand?.variants?.[t] ?? '');
  return choose(variants, preferred < 0 ? hash : preferred, before);
}

export function assignVariations(
  projectId: string,
  scenes: readonly VariedScene[],
  brand?: BrandKit | null,
): SceneVariation[] {
  const variations: SceneVariation[] = [];
  for (const [position, scene] of scenes.entries()) {
    const hash = fnv1a(`${projectId}#${position}#${scene.t}`);
    const before = variations.at(-1);
    const previous = scenes[position - 1];
    const isAlike = previous?.t === scene.t && previous.variant === scene.variant && Boolean(scene.variant);
    if (before && (isAlike || goesOn(scene, previous))) {
      variations.push(before);
      continue;
    }
    const variant = variantOf(scene, hash, previous?.t === scene.t ? before?.variant : undefined, brand);
    const isPinned = [scene.variant, brand?.variants?.[scene.t]].includes(variant);
    variations.push({
      variant,
      ...(isPinned && { isPinned }),
      entrance: choose(ENTRANCES, hash >>> 8, before?.entrance),
      watermark: choose(WATERMARKS, hash >>> 16, before?.watermark),
      seed: hash,
    });
  }
  return variations;
}
