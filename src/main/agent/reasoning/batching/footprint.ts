// Nothing calls it yet: what a step touches, and so whether two steps could run side by side.
import type { ToolCall } from '../../../../shared/agent/action.ts';
import { ACT_WORDS } from '../../../../shared/agent/safety/press.ts';
import { asStrings, toText, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { wholeWords } from '../../../../shared/text/phrases.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';

export interface StepFootprint {
  /** Resource keys. */
  reads: string[];
  writes: string[];
  /** It needs the real pointer, keyboard, screen or foreground tab. */
  machine: boolean;
  /** Everything after it must wait for it. */
  barrier: boolean;
  unknown: boolean;
}

export interface FootprintOptions {
  /** In place of `isOutwardStep`. */
  outward?: (step: ToolCall) => boolean;
  /** The tab of the steps that name none. */
  tabId?: number | string;
}

const ANY_FILE = 'file:*';
const CURRENT_TAB = 'tab:current';

const OUTWARD_TOOLS = wordSet('files.write files.delete files.move files.copy code.claude text.type');
const LABEL_ARGUMENTS = ['text', 'role', 'selector', 'target', 'url', 'action'];
const OUTWARD_LABEL = wholeWords(
  ...Object.values(ACT_WORDS).flat(),
  'post|submit|share|order|book|reply|invite|tweet',
);

const FIXED_FOOTPRINTS = new Map<string, Partial<StepFootprint>>([
  ['wait', { barrier: true }],
  ['time.now', {}],
  ['run.recall', {}],
  ['app.list', { reads: ['apps'] }],
  ['media.status', { reads: ['media'] }],
  ['history.search', { reads: ['history'] }],
  ['memory.search', { reads: ['memory'] }],
  ['memory.save', { writes: ['memory'] }],
  ['screen.record', { writes: ['recording'] }],
  ['note.write', { writes: ['notes'] }],
]);
const FILE_READS = wordSet('files.read files.list files.search');
const FILE_WRITES = wordSet('files.write files.delete files.move files.copy');
const PATH_ARGUMENTS = ['path', 'file', 'target', 'to', 'from'];
const TAB_CHANGES = wordSet('tabs.open tabs.close tabs.activate');
const TAB_READS = wordSet('page.read page.state page.screenshot tabs.list');
const MACHINE_FAMILY = /^(?:screen|cursor|app)\./;
const MACHINE_TOOLS = wordSet('keys.press text.type media.control music.favorites url.open');

const REFERS_BACK = [
  /\{\{.*\}\}|\$\{.*\}|\$\d/s,
  /<[^>]*\b(?:from|of)\s+(?:step|the previous|the last|above)\b[^>]*>/i,
  wholeWords(
    'its?|that|this|these|those|them|there|previous|prior|resulting',
    'the (?:result|output|answer|above|first|second|third|last|same|file|page|link|one)',
  ),
];

export function isOutwardStep({ tool, args }: ToolCall): boolean {
  if (OUTWARD_TOOLS.has(tool) || tool.startsWith('mcp.')) return true;
  return OUTWARD_LABEL.test(asStrings(LABEL_ARGUMENTS.map((key) => args[key])).join(' '));
}

/** A path that could mean more than one file stands for every file. */
function fileKey(args: UnknownRecord): string {
  const [written = ''] = asStrings(PATH_ARGUMENTS.map((key) => args[key]));
  const path = written.trim().replaceAll('\\', '/').replace(/\/+$/, '').toLowerCase();
  return !path || /\.\.|[*?]/.test(path) ? ANY_FILE : `file:${path}`;
}

function tabFootprint({ tool, args }: ToolCall, options: FootprintOptions): Partial<StepFootprint> {
  const id = toText(args.tabId ?? args.tab ?? args.tabIndex ?? options.tabId);
  const tab = id ? `tab:${id}` : CURRENT_TAB;
  const machine = tool === 'tabs.activate' || tab === CURRENT_TAB;
  if (TAB_READS.has(tool)) return { machine, reads: [tab] };
  return { machine, writes: TAB_CHANGES.has(tool) ? ['tabs', tab] : [tab] };
}

function touchedBy(step: ToolCall, options: FootprintOptions): Partial<StepFootprint> {
  const { tool, args } = step;
  const fixed = FIXED_FOOTPRINTS.get(tool);
  if (fixed) return structuredClone(fixed);
  if (FILE_READS.has(tool)) return { reads: [fileKey(args)] };
  if (FILE_WRITES.has(tool)) return { writes: [fileKey(args)] };
  if (/^(?:page|tabs)\./.test(tool)) return tabFootprint(step, options);
  if (MACHINE_FAMILY.test(tool) || MACHINE_TOOLS.has(tool)) return { writes: ['machine'], machine: true };
  return { unknown: true, barrier: true };
}

export function stepFootprint(step: ToolCall, options: FootprintOptions = {}): StepFootprint {
  return {
    reads: [],
    writes: [],
    machine: false,
    barrier: false,
    unknown: false,
    ...touchedBy(step, options),
  };
}

function keysTouch(first: string, second: string): boolean {
  const keys = [first, second];
  return first === second || (keys.includes(ANY_FILE) && keys.every((key) => key.startsWith('file:')));
}

function disturbs(writer: StepFootprint, other: StepFootprint): boolean {
  return writer.writes.some((written) =>
    [...other.reads, ...other.writes].some((key) => keysTouch(written, key)),
  );
}

/** Whether an argument seems to speak of an earlier step's result. */
function refersBack({ args }: ToolCall): boolean {
  return asStrings(Object.values(args).flat()).some((text) =>
    REFERS_BACK.some((pattern) => pattern.test(text)),
  );
}

export function independent(first: ToolCall, second: ToolCall, options: FootprintOptions = {}): boolean {
  const { outward = isOutwardStep } = options;
  if ([first, second].some((step) => outward(step) || refersBack(step))) return false;
  const one = stepFootprint(first, options);
  const other = stepFootprint(second, options);
  if (one.barrier || other.barrier || (one.machine && other.machine)) return false;
  return !disturbs(one, other) && !disturbs(other, one);
}
