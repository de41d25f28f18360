// Reads a change request that needs no model: pace, smoothness, look, length and format.
import { clamp } from '../../../../shared/basics/numbers.ts';
import { oneOf } from '../../../../shared/basics/records.ts';
import {
  CALMER,
  NORMAL_FPS,
  PUNCHIER,
  SMOOTH,
  type PhraseGroup,
} from '../../../../shared/video/restyle/restyle-words.ts';
import { routeRestyle } from '../../../../shared/video/restyle/route-restyle.ts';
import { patternOf } from '../../../../shared/video/restyle/spoken-text.ts';
import { ENERGIES, type Storyboard } from '../../../../shared/video/storyboard.ts';

/** A dot between two digits belongs to a number. */
const MARKS = /(?:[\s,!?؟،]|\.(?!\d)|(?<!\d)\.)+/g;

export interface RoutedEdit {
  storyboard: Storyboard;
  /** What was changed, such as "energy:3, fps:60". */
  did: string;
}

/** Null when the request asks for anything more. Nothing of it is then carried out here. */
export function routeEdit(given: Storyboard, text: string): RoutedEdit | null {
  const storyboard = structuredClone(given);
  const { meta, style } = storyboard;
  const changes: string[] = [];
  let rest = text;
  const hears = (group: PhraseGroup) => {
    const [match] = rest.matchAll(patternOf(group));
    if (match) rest = `${rest.slice(0, match.index)} ${rest.slice(match.index + match[0].length)}`;
    return match !== undefined;
  };
  const setEnergy = (step: 1 | -1) => {
    style.energy = oneOf(clamp(style.energy + step, 1, 3), ENERGIES, style.energy);
    changes.push(`energy:${style.energy}`);
  };

  if (hears(CALMER)) setEnergy(-1);
  else if (hears(PUNCHIER)) setEnergy(1);
  if (hears(SMOOTH)) {
    meta.fps = 60;
    changes.push('fps:60');
  } else if (hears(NORMAL_FPS)) {
    delete meta.fps;
    changes.push('fps:30');
  }

  rest = rest.replace(MARKS, ' ').trim();
  if (rest) {
    const restyle = routeRestyle(rest, style, meta);
    if (!restyle.handled) return null;
    storyboard.style = restyle.style;
    Object.assign(meta, restyle.meta);
    changes.push(...(restyle.changes.length > 0 ? restyle.changes : ['unchanged']));
  }
  // A voice needs other words for another length.
  if (meta.target_sec !== given.meta.target_sec && given.scenes.some(({ vo }) => vo)) return null;
  return changes.length > 0 ? { storyboard, did: changes.join(', ') } : null;
}
