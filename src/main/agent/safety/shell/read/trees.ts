// PowerShell scripts as PowerShell itself reads them. That takes a moment, while whoever judges a script wants an answer at once:
// so all scripts of a step are read before anybody asks about it, and one that was not read asks.
import { asRecord, isRecord, toText, type UnknownRecord } from '../../../../../shared/basics/records.ts';
import { encodeHelperArg } from '../../../../core/win32/commands.ts';
import { query } from '../../../../core/win32/helper.ts';

/** A part of a script: what PowerShell's documentation calls a "PipelineAst" is a "Pipeline" here, with its properties. */
export interface Part extends UnknownRecord {
  is: string;
}

export interface Tree {
  root: Part;
  /** The script without its comments, which may lie. */
  bare: string;
}

/** More than anybody writes by hand. */
const MOST_CHARS = 30_000;
/** Of these a script that is merely read loads what it names. `using` can stand only before all other words. */
const LOADS = /#requires\b|\bimport-dscresource\b|\bconfiguration\b/i;
const COMMENT = /<#[^]*?#>|#[^\n]*/g;
const BEGINS_WITH_USING = /^[\s`;]*using\b/i;
const MOST_KEPT = 2000;
/** A script in a script in a script. */
const MOST_WITHIN = 4;

const trees = new Map<string, Tree | null>();
/** Somebody wanted to know what they do. */
export const unread = new Set<string>();

export const isPart = (value: unknown): value is Part => isRecord(value) && typeof value.is === 'string';

/** What a property of a part holds, where that is one part, or several. */
export const partOf = (part: Part, name: string): Part | undefined =>
  isPart(part[name]) ? part[name] : undefined;
export const partsOf = (part: Part | undefined, name: string): Part[] =>
  Array.isArray(part?.[name]) ? part[name].filter(isPart) : [];
export const textOf = (part: Part, name: string): string => toText(part[name]);

/** Undefined for a script that was not read, or cannot be. */
export function treeOf(script: string): Tree | undefined {
  const tree = trees.get(script);
  if (tree === undefined) unread.add(script);
  return tree ?? undefined;
}

/** `reply` is what PowerShell said of it. */
export function keepTree(script: string, reply: unknown): void {
  const { tree: root, bare } = asRecord(reply);
  const [oldest] = trees.keys();
  if (trees.size >= MOST_KEPT && oldest !== undefined) trees.delete(oldest);
  unread.delete(script);
  trees.set(script, isPart(root) ? { root, bare: toText(bare) } : null);
}

const mayBeRead = (script: string) =>
  script.length <= MOST_CHARS && !LOADS.test(script) && !BEGINS_WITH_USING.test(script.replace(COMMENT, ' '));

/** Has PowerShell read each script that `judge` asks for. One can hold another, so that it asks again. */
export async function readScriptsFor(judge: () => void): Promise<void> {
  for (let round = 0; round < MOST_WITHIN; round++) {
    judge();
    const scripts = [...unread];
    if (scripts.length === 0) return;
    const parse = async (script: string) =>
      mayBeRead(script) ? query('script', encodeHelperArg(script)) : {};
    const replies = await Promise.all(scripts.map(parse));
    for (const [at, reply] of replies.entries()) if (reply) keepTree(scripts[at] ?? '', reply);
    // What got no answer is asked about again with the next step.
    if (!replies.every(Boolean)) return;
  }
}
