// Carries out a model's changes to a storyboard. The paths are the model's, so only the record's own members are
// ever walked or set.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { isRecord, type UnknownRecord } from '../../../../shared/basics/records.ts';
import type { Storyboard } from '../../../../shared/video/storyboard.ts';

/** A JSON Patch operation; `path` and `from` are JSON Pointers. */
export interface PatchOperation {
  op: string;
  path: string;
  value?: unknown;
  from?: string;
}

export interface Patched {
  /** Nothing of it has been checked. */
  storyboard: UnknownRecord;
  applied: number;
  /** Why each of the others was left out. */
  skipped: string[];
}

const OPEN_TO_CHANGE: readonly string[] = ['meta', 'style', 'scenes'];

type Holder = UnknownRecord | unknown[];

const isHolder = (value: unknown): value is Holder => isRecord(value) || Array.isArray(value);

function segmentsOf(pointer: string): string[] {
  if (!pointer.startsWith('/')) throw new Error(`bad path ${pointer}`);
  const segments = pointer
    .slice(1)
    .split('/')
    .map((segment) => segment.replaceAll('~1', '/').replaceAll('~0', '~'));
  if (!OPEN_TO_CHANGE.includes(segments[0] ?? '')) throw new Error(`may not touch ${pointer}`);
  return segments;
}

/** A position in a list; −1 for anything else. */
const positionOf = (segment: string) => (/^\d+$/.test(segment) ? Number(segment) : -1);

function isOwn(holder: Holder, segment: string): boolean {
  return Array.isArray(holder) ? positionOf(segment) in holder : Object.hasOwn(holder, segment);
}

function parentOf(root: UnknownRecord, segments: readonly string[]): { holder: Holder; last: string } {
  let holder: Holder = root;
  const steps = segments.slice(0, -1);
  for (const step of steps) {
    const next: unknown = isOwn(holder, step) ? Reflect.get(holder, step) : undefined;
    if (!isHolder(next)) throw new Error(`no such path ${steps.join('/')}`);
    holder = next;
  }
  return { holder, last: segments.at(-1) ?? '' };
}

function takeOut(root: UnknownRecord, pointer: string): unknown {
  const { holder, last } = parentOf(root, segmentsOf(pointer));
  if (!isOwn(holder, last)) throw new Error(`${Array.isArray(holder) ? 'no item' : 'nothing at'} ${pointer}`);
  if (Array.isArray(holder)) return holder.splice(positionOf(last), 1)[0];
  const value = holder[last];
  delete holder[last];
  return value;
}

/** Sets a member of its own, also one that is named "__proto__". */
function define(holder: Holder, name: string | number, value: unknown): void {
  Object.defineProperty(holder, name, { value, writable: true, enumerable: true, configurable: true });
}

function putIn(root: UnknownRecord, pointer: string, value: unknown): void {
  const { holder, last } = parentOf(root, segmentsOf(pointer));
  if (!Array.isArray(holder)) return define(holder, last, value);
  const position = last === '-' ? holder.length : positionOf(last);
  if (position < 0 || position > holder.length) throw new Error(`no item ${pointer}`);
  holder.splice(position, 0, value);
}

function replace(root: UnknownRecord, pointer: string, value: unknown): void {
  const { holder, last } = parentOf(root, segmentsOf(pointer));
  if (!Array.isArray(holder)) return define(holder, last, value);
  if (!isOwn(holder, last)) throw new Error(`no item ${pointer}`);
  define(holder, positionOf(last), value);
}

function carryOut(root: UnknownRecord, { op, path, from, value }: PatchOperation): void {
  if (op === 'remove') takeOut(root, path);
  else if (op === 'replace') replace(root, path, structuredClone(value));
  else if (op === 'add') putIn(root, path, structuredClone(value));
  else if (op === 'move' && from !== undefined) putIn(root, path, takeOut(root, from));
  else throw new Error(`unknown op ${op}`);
}

/** Each operation is carried out whole, or left out with a reason. */
export function applyPatch(storyboard: Storyboard, operations: readonly PatchOperation[]): Patched {
  let patched: UnknownRecord = { ...structuredClone(storyboard) };
  let applied = 0;
  const skipped: string[] = [];
  for (const operation of operations) {
    const attempt = structuredClone(patched);
    try {
      carryOut(attempt, operation);
      patched = attempt;
      applied++;
    } catch (error) {
      skipped.push(errorMessage(error));
    }
  }
  return { storyboard: patched, applied, skipped };
}
