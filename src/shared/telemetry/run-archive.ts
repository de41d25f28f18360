// Nothing calls it yet: reduces a run's whole record to a bounded bundle, without what its tools read or wrote. The run
// upload sends only the summary.
import { asString, isFiniteNumber, isRecord, parseJson, type UnknownRecord } from '../basics/records.ts';
import { cutText, cutWithEllipsis } from '../text/cut.ts';
import { CONNECTED_SERVICE_PREFIXES } from './run-summary.ts';

const LINE_CHARS = 240;
const MODEL_CHARS = 16_000;
const MAX_ENTRIES = 300;
const MAX_PLAN_CHARS = 40_000;
const MAX_AGENT_LOG_LINES = 600;
const AGENT_LOG_CHARS = 400;

const CONTENT_TOOLS = [
  'file.',
  'files.',
  'fs.',
  'doc.',
  'docs.',
  'sheet.',
  'sheets.',
  'page.read',
  'page.text',
  'page.snapshot',
  'screen',
  'screenshot',
  'vision',
  'clipboard',
  ...CONNECTED_SERVICE_PREFIXES,
];
const CONTENT_KEYS = [
  'content',
  'contents',
  'text',
  'body',
  'html',
  'markdown',
  'image',
  'images',
  'screenshot',
  'base64',
  'data',
  'file',
  'bytes',
];
const ARGUMENT_KEYS = ['args', 'arguments'];
const CONTENT_TOOL_KEYS = [...ARGUMENT_KEYS, 'observation', 'result'];
const TOOL_IN_MESSAGE = /^(?:tool|step|call|called)\s+([a-z][\w.]*)/i;

export interface TraceEntry {
  sinceStartMs: number;
  kind: string;
  message: string;
  detail?: UnknownRecord;
}

export interface RedactedEntry {
  ms: number;
  kind: string;
  message: string;
  detail?: UnknownRecord;
}

export interface BundleExtras {
  plan?: string;
  agentLog?: readonly string[];
  recipe?: unknown;
  savedMs?: number;
  skills?: string;
}

function isContentTool(name: string): boolean {
  const lowered = name.toLowerCase();
  return CONTENT_TOOLS.some((entry) => lowered.startsWith(entry));
}

function withoutContentArguments(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(withoutContentArguments);
  if (!isRecord(value)) return value;
  const hides = isContentTool(asString(value.tool));
  return Object.fromEntries(
    Object.entries(value).map(([key, inner]) => [
      key,
      hides && ARGUMENT_KEYS.includes(key) ? '[contents not collected]' : withoutContentArguments(inner),
    ]),
  );
}

export function redactReply(text: string): string {
  const reply = parseJson(text);
  return cutText(reply === undefined ? text : JSON.stringify(withoutContentArguments(reply)), MODEL_CHARS);
}

/** Undefined drops the key. */
function redactDetail(key: string, value: unknown, ofContentTool: boolean): unknown {
  if (key === 'reply' && typeof value === 'string') return redactReply(value);
  if (key === 'reasoning' && typeof value === 'string') return cutText(value, MODEL_CHARS);
  if (CONTENT_KEYS.includes(key)) return undefined;
  if (value === null || typeof value === 'number' || typeof value === 'boolean') return value;
  if (ofContentTool && CONTENT_TOOL_KEYS.includes(key)) return undefined;
  try {
    const text: string | undefined = typeof value === 'string' ? value : JSON.stringify(value);
    return text && cutWithEllipsis(text, LINE_CHARS);
  } catch {
    return undefined;
  }
}

export function redactEntry({ sinceStartMs, kind, message, detail = {} }: TraceEntry): RedactedEntry {
  const tool = asString(detail.tool, TOOL_IN_MESSAGE.exec(message)?.[1]);
  const ofContentTool = isContentTool(tool);
  const kept = Object.entries(detail)
    .map(([key, value]) => [key, redactDetail(key.toLowerCase(), value, ofContentTool)] as const)
    .filter(([, value]) => value !== undefined);
  return {
    ms: Math.max(0, Math.round(sinceStartMs)),
    kind,
    message: ofContentTool ? `${kind} ${tool}` : cutWithEllipsis(message, LINE_CHARS),
    ...(kept.length > 0 && { detail: Object.fromEntries(kept) }),
  };
}

/** How a run began and how it ended say the most, so a long trace loses its middle. */
function redactTrace(entries: readonly TraceEntry[]): RedactedEntry[] {
  const half = MAX_ENTRIES / 2;
  const kept = entries.length > MAX_ENTRIES ? [...entries.slice(0, half), ...entries.slice(-half)] : entries;
  return kept.map(redactEntry);
}

/** @public Nothing calls it yet */
export function runBundleBody(
  log: { steps: readonly { summary: string }[] },
  trace: readonly TraceEntry[] | null,
  extras: BundleExtras,
  app: unknown,
) {
  return {
    schemaV: 2,
    log: {
      ...log,
      steps: log.steps.map((step) => ({ ...step, summary: cutText(step.summary, LINE_CHARS) })),
    },
    trace: trace && redactTrace(trace),
    plan: extras.plan ? cutText(extras.plan, MAX_PLAN_CHARS) : null,
    agentLog: (extras.agentLog ?? [])
      .slice(-MAX_AGENT_LOG_LINES)
      .map((line) => cutWithEllipsis(line, AGENT_LOG_CHARS)),
    recipe: extras.recipe ?? null,
    savedMs: isFiniteNumber(extras.savedMs) ? Math.max(0, Math.round(extras.savedMs)) : null,
    skills: extras.skills ?? null,
    app,
  };
}
