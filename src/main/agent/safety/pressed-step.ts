// What a step presses: as the page or the window itself calls it, or else as the model does.
import { type NamedPress, riskyWordsIn } from '../../../shared/agent/safety/outward-names.ts';
import { factsOf } from '../../../shared/agent/tool-facts.ts';
import { toText, type UnknownRecord } from '../../../shared/basics/records.ts';

/** Null for a step that presses nothing. A sensitive tool may press what it is given. */
export function pressIn(tool: string, args: UnknownRecord, { sensitive = false } = {}): NamedPress | null {
  const { sends, pressed } = factsOf(tool) ?? {};
  const mayPress = sends === 'presses' || sensitive;
  if (!mayPress && !pressed) return null;
  const label = toText(args.label);
  if (pressed && (label || args.hints)) {
    const does = args.does === 'looks' || args.does === 'chooses' ? args.does : undefined;
    const [hints, fills, beside] = [args.hints, args.fills, args.beside].map(toText);
    return { label, ...(does && { does }), hints, fills, beside };
  }
  if (!mayPress) return null;
  const names = [args.text, args.role, args.selector, args.name, args.label, args.what];
  return { label: names.map(toText).join(' ').trim() };
}

/** The words for which the press must be confirmed. */
export function risksOfPress(tool: string, args: UnknownRecord, about?: { sensitive: boolean }): string[] {
  const press = pressIn(tool, args, about);
  return press ? riskyWordsIn(press.label, press) : [];
}
