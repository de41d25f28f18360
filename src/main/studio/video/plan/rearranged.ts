// Names what was added to a plan, so that the user hears of it.
import { basename } from 'node:path';
import type { VideoAsset } from '../../../../shared/video/project.ts';
import type { StoryboardScene } from '../../../../shared/video/storyboard.ts';
import { leaves } from '../storyboard/leaves.ts';
import { passagesOf } from './left-out.ts';

function nameOf(scene: StoryboardScene, assets: readonly VideoAsset[]): string {
  const shown = leaves(scene).find(({ spec }) => spec.kind === 'asset')?.value;
  const path = assets.find(({ id }) => id === shown)?.path;
  return `"${passagesOf(scene)[0]?.text ?? (path ? basename(path) : scene.t)}"`;
}

export function rearranged(
  planned: readonly StoryboardScene[],
  made: readonly StoryboardScene[],
  assets: readonly VideoAsset[] = [],
): string[] {
  const known = new Set(planned.map(({ id }) => id));
  return made.filter(({ id }) => !known.has(id)).map((scene) => `${nameOf(scene, assets)} was added`);
}

/** For whoever tells the user about the video; empty when it is as planned. */
export function rearrangedNote(changes: readonly string[]): string {
  if (changes.length === 0) return '';
  return ` Other than planned, ${changes.join(', ')}. Tell the user if they wished for something else.`;
}
