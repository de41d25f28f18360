// What a pointing step acts on: whether it names a target at all, and a stable key and a description for it.
import { asTrimmed, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { fail } from '../../tools/failure.ts';
import type { ToolFailure } from '../../tools/tool.ts';

const MAX_LISTED = 24;
/** Points about this close together share a key. */
const POINT_GRID_PX = 10;
const NUMBERED_LINE = /^\s*\[\d+\]/;
const TARGET_LINE = /^\s*\[(\d+)\]\s*(\S+) "([^"]*)"/;

/** The description of a page or a window. */
type State = string | null | undefined;

interface Targeting {
  /** The ways to name the target. Every argument of one of them must be given. */
  ways: readonly (readonly string[])[];
  noun: string;
  found: string;
  surface: 'page' | 'screen';
}

const PAGE_ELEMENT: Targeting = {
  ways: [['ref'], ['text'], ['selector']],
  noun: 'an element on the page',
  found: 'page.state lists every clickable thing on the page with a number',
  surface: 'page',
};
const SCREEN_POINT: Targeting = {
  ways: [['x', 'y']],
  noun: 'a point on the screen',
  found: 'screen.capture gives you a picture to read the coordinates off',
  surface: 'screen',
};

const TARGETING = new Map<string, Targeting>([
  ['page.click', PAGE_ELEMENT],
  ['page.hover', PAGE_ELEMENT],
  [
    'page.type',
    {
      ways: [['ref'], ['selector'], ['target']],
      noun: 'the field to type into',
      found: 'page.state lists the text boxes on the page with a number',
      surface: 'page',
    },
  ],
  [
    'screen.click',
    {
      ways: [['ref']],
      noun: 'a control in the window',
      found: "screen.state lists the window's controls with a number",
      surface: 'screen',
    },
  ],
  [
    'screen.fill',
    {
      ways: [['ref']],
      noun: 'the box to type into',
      found: "screen.state lists the window's text boxes with a number",
      surface: 'screen',
    },
  ],
  [
    'screen.set',
    {
      ways: [['ref'], ['name'], ['control']],
      noun: 'the slider or value control to set',
      found: "screen.state lists the window's controls with a number, or name the control",
      surface: 'screen',
    },
  ],
  ['cursor.click', SCREEN_POINT],
  ['cursor.hold', SCREEN_POINT],
  ['cursor.move', SCREEN_POINT],
]);

const squash = (text: string) => collapseSpaces(text).toLowerCase();

function isGiven(name: string, value: unknown): boolean {
  if (value === undefined || value === null) return false;
  if (typeof value === 'string') return value.trim() !== '';
  if (typeof value === 'number' && !Number.isFinite(value)) return false;
  return name !== 'ref' || Number(value) > 0;
}

function refOf(args: UnknownRecord): number | null {
  const ref = Number(args.ref);
  return Number.isFinite(ref) && ref > 0 ? ref : null;
}

function pointOf(args: UnknownRecord): number[] | null {
  const point = [args.x, args.y].map((value) => Number(value ?? NaN));
  return point.every(Number.isFinite) ? point : null;
}

function readTargets(state: State): { ref: number; role: string; name: string }[] {
  return listTargets(state, Infinity).flatMap((line) => {
    const [, ref, role, name = ''] = TARGET_LINE.exec(line) ?? [];
    return role ? [{ ref: Number(ref), role, name }] : [];
  });
}

function listTargets(state: State, max = MAX_LISTED): string[] {
  const lines = (state ?? '').split('\n').filter((line) => NUMBERED_LINE.test(line));
  return lines.slice(0, max).map((line) => line.trim());
}

function nameOfRef(state: State, ref: number): string | null {
  return readTargets(state).find((target) => target.ref === ref)?.name ?? null;
}

function refForText(state: State, text: string, role?: string): number | null {
  const wanted = squash(text);
  if (!wanted) return null;
  const targets = readTargets(state).filter((target) => !role || squash(target.role) === squash(role));
  const match =
    targets.find(({ name }) => squash(name) === wanted) ??
    targets.find(({ name }) => squash(name).includes(wanted));
  return match?.ref ?? null;
}

/** What the page or the window itself calls the element that a step acts on, if that was read. */
export function labelOfTarget(args: UnknownRecord, state?: State): string | null {
  const ref = refOf(args) ?? refForText(state, asTrimmed(args.text), asTrimmed(args.role));
  return ref === null ? null : nameOfRef(state, ref);
}

export function checkTarget(tool: string, args: UnknownRecord, state?: State): ToolFailure | null {
  const targeting = TARGETING.get(tool);
  if (!targeting || targeting.ways.some((way) => way.every((name) => isGiven(name, args[name])))) return null;
  const ways = targeting.ways.map((way) => way.map((name) => `"${name}"`).join(' and ')).join(', ');
  const listed = listTargets(state);
  const place = targeting.surface === 'page' ? 'page' : 'window';
  const advice =
    listed.length > 0
      ? [
          `The ${place} in your last observation has these on it:`,
          ...listed,
          'Pick one and send its number.',
        ].join('\n')
      : `${targeting.found} — call it first, then act on a number from what it gives you.`;
  return fail(
    'NO_TARGET',
    `${tool} was called without ${targeting.noun}, so there was nothing to act on and it was not run.`,
    `${tool} needs one of: ${ways}. ${advice}`,
  );
}

/** The same control gets the same key, whether it was named by its number or by its text. */
export function targetKey(tool: string, args: UnknownRecord, state?: State): string | null {
  const surface = TARGETING.get(tool)?.surface;
  if (!surface) return null;
  // The `text` of page.type is what it types.
  const isTyping = tool === 'page.type';
  const name = (isTyping ? '' : asTrimmed(args.text)) || asTrimmed(args.target);
  const ref = refOf(args) ?? refForText(state, name, isTyping ? undefined : asTrimmed(args.role));
  if (ref !== null) return `${surface}:ref:${ref}`;
  if (name) return `${surface}:text:${squash(name)}`;
  if (asTrimmed(args.selector)) return `${surface}:selector:${asTrimmed(args.selector)}`;
  const point = pointOf(args);
  return point && `${surface}:point:${point.map((pixels) => Math.round(pixels / POINT_GRID_PX)).join(',')}`;
}

export function describeTarget(args: UnknownRecord, state?: State): string {
  const ref = refOf(args);
  if (ref !== null) {
    const name = nameOfRef(state, ref);
    return name ? `[${ref}] "${name}"` : `[${ref}]`;
  }
  const name = asTrimmed(args.text) || asTrimmed(args.target);
  return name ? `"${name}"` : asTrimmed(args.selector) || (pointOf(args)?.join(',') ?? 'nothing');
}
