// Keeps the groups of a telephone number in their order. Between Arabic words "0100 555 0142" would read "0142 555 0100".
import type { SlotValue, SlotValues } from '../../../shared/video/scenes/slots.ts';

const GROUP = String.raw`\p{Nd}[\p{Nd}().\/-]*`;
const GROUPS = new RegExp(String.raw`[+(]*${GROUP}(?:[ \u00A0][+(]*${GROUP})+`, 'gu');
/** Fewer figures may be two numbers that follow each other. */
const LEAST_FIGURES = 7;
const FIGURE = /\p{Nd}/gu;
/** Whatever stands between them has a direction of its own. */
const [FROM_LEFT, TO_RIGHT] = ['\u2066', '\u2069'];
const UNBROKEN = '\u00A0';

export function withWholeNumbers(text: string): string {
  return text.replace(GROUPS, (number) =>
    (number.match(FIGURE)?.length ?? 0) < LEAST_FIGURES
      ? number
      : FROM_LEFT + number.replace(/\s/g, UNBROKEN) + TO_RIGHT,
  );
}

function inValue(value: SlotValue): SlotValue {
  if (typeof value === 'string') return withWholeNumbers(value);
  if (typeof value === 'number') return value;
  return Array.isArray(value) ? value.map(inValue) : inSlots(value);
}

/** The same in all texts of a scene. */
export function inSlots(slots: SlotValues): SlotValues {
  return Object.fromEntries(Object.entries(slots).map(([name, value]) => [name, inValue(value)]));
}
