// What a step presses: as the page or the window itself calls it, or else as the model does.
import { actOfPress, isKind, type NamedPress } from '../../../shared/agent/safety/press.ts';
import { factsOf } from '../../../shared/agent/tool-facts.ts';
import { toText, type UnknownRecord } from '../../../shared/basics/records.ts';

/** As it was looked up, and judged, before the step. */
export function pressFrom({ label, does, acts, pays, ...args }: UnknownRecord): NamedPress {
  const [hints, fills, beside, told] = [args.hints, args.fills, args.beside, args.told].map(toText);
  return {
    label: toText(label),
    ...(isKind(does) && { does }),
    ...((acts === null || acts === 'pays' || acts === 'deletes' || acts === 'other' || acts === 'again') && {
      acts,
    }),
    ...(pays === true && { pays }),
    hints,
    fills,
    beside,
    told,
  };
}

/** Null for a step that neither presses anything nor opens an address. */
export function pressIn(tool: string, args: UnknownRecord): NamedPress | null {
  const { sends, pressed, app } = factsOf(tool) ?? {};
  if (sends !== 'presses' && !pressed)
    return app === 'browser' && args.url ? pressFrom({ ...args, does: 'opens', hints: args.url }) : null;
  const press = pressFrom(args);
  if (press.label || press.hints || press.pays || sends !== 'presses') return press;
  const byModel = [args.text, args.role, args.selector, args.name, args.what];
  const label = byModel.map(toText).join(' ').trim();
  return { ...press, label, beside: press.beside || toText(args.window) };
}

/** What comes of it, where the person must be asked. */
export function actOfStep(tool: string, args: UnknownRecord): ReturnType<typeof actOfPress> {
  const press = pressIn(tool, args);
  return press && actOfPress(press);
}
