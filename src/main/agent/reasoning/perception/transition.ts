// Decides, without a model, whether an action changed the screen, from the readings before and after it.
import { collapseSpaces, counted } from '../../../../shared/text/strings.ts';

/** The largest difference, in pixels, that does not count as scrolling. */
const SCROLL_EPSILON = 4;
const LABELS_SHOWN = 3;

interface StateRow {
  role: string;
  name: string;
  /** Its value, and whether it is ticked, chosen or disabled. */
  holds: string;
}

export interface PageState {
  url: string;
  /** Of the page, or of the window with its process. */
  title: string;
  scrollY: number | null;
  /** Differs once the page's text or a field's value has changed. For a window, it is all that its controls hold. */
  version: string;
  rows: StateRow[];
  /** File names, in lower case. */
  attached: string[];
}

export interface Transition {
  verdict: 'CHANGED' | 'NO_CHANGE' | 'UNKNOWN';
  evidence: string[];
}

type LineReader = (state: PageState, ...parts: string[]) => unknown;

const LINE_FORMS: readonly [RegExp, LineReader][] = [
  [/^url:(.*)$/, (state, url) => (state.url = url.trim())],
  [/^(?:title|window):(.*)$/, (state, title) => (state.title = title.trim())],
  [/^scrolled to (\d+) of \d+px$/, (state, y) => (state.scrollY = Number(y))],
  [/^version: (\d+)$/, (state, version) => (state.version = version)],
  [/^attached:\s*"([^"]*)"/, (state, name) => state.attached.push(name.trim().toLowerCase())],
  // Its number is a position in one reading, not an identity.
  [/^\[\d+\]\s+(\S+)\s+"([^"]*)"(.*)/, (state, role, name, holds) => state.rows.push({ role, name, holds })],
];

function readLine(state: PageState, line: string): boolean {
  for (const [form, read] of LINE_FORMS) {
    const match = form.exec(line);
    if (!match) continue;
    read(state, ...match.slice(1));
    return true;
  }
  return false;
}

/** Null when no line of the text belongs to a page or window reading. */
export function parseState(text: string | null | undefined): PageState | null {
  const state: PageState = { url: '', title: '', scrollY: null, version: '', rows: [], attached: [] };
  const fitted = (text ?? '').split('\n').map((line) => readLine(state, line.trim()));
  if (!fitted.includes(true)) return null;
  return {
    ...state,
    version: state.version || state.rows.map(({ holds }) => holds).join('\n'),
    attached: [...new Set(state.attached)].filter(Boolean),
  };
}

type Tally = Map<string, { count: number; label: string }>;

/** Rows are the same control when role and name agree. */
function tally(rows: readonly StateRow[]): Tally {
  const controls: Tally = new Map();
  for (const { role, name } of rows) {
    const identity = `${role} ${collapseSpaces(name).toLowerCase()}`;
    const known = controls.get(identity);
    if (known) known.count++;
    else controls.set(identity, { count: 1, label: name.trim() || '(unnamed)' });
  }
  return controls;
}

/** Says which controls `more` holds more of than `fewer`. */
function surplus(more: Tally, fewer: Tally, one: string, several: string): string[] {
  const labels = [...more]
    .filter(([identity, { count }]) => count > (fewer.get(identity)?.count ?? 0))
    .map(([, { label }]) => `"${label}"`);
  if (labels.length <= 1) return labels.map((label) => `${label} ${one}`);
  return [`${labels.length} ${several}, including ${labels.slice(0, LABELS_SHOWN).join(', ')}`];
}

function changesBetween(before: PageState, after: PageState): string[] {
  const changes: string[] = [];
  if (before.url && after.url && before.url !== after.url) changes.push(`the page is now ${after.url}`);
  if (before.title !== after.title) changes.push(`the title is now "${after.title}"`);
  const controlsBefore = tally(before.rows);
  const controlsAfter = tally(after.rows);
  changes.push(
    ...after.attached
      .filter((name) => !before.attached.includes(name))
      .map((name) => `"${name}" is now attached`),
    ...before.attached
      .filter((name) => !after.attached.includes(name))
      .map((name) => `"${name}" is no longer attached`),
    ...surplus(controlsAfter, controlsBefore, 'appeared', 'new controls appeared'),
    ...surplus(controlsBefore, controlsAfter, 'is gone', 'controls are gone'),
  );
  if (
    before.scrollY !== null &&
    after.scrollY !== null &&
    Math.abs(after.scrollY - before.scrollY) > SCROLL_EPSILON
  ) {
    changes.push(`it scrolled from ${before.scrollY} to ${after.scrollY}`);
  }
  return changes;
}

export function verifyTransition(beforeText: string | null, afterText: string | null): Transition {
  const before = parseState(beforeText);
  const after = parseState(afterText);
  if (!before || !after) return { verdict: 'UNKNOWN', evidence: ['there was nothing to compare against'] };
  const changes = changesBetween(before, after);
  if (changes.length > 0) return { verdict: 'CHANGED', evidence: changes };
  if (before.version !== after.version)
    return { verdict: 'UNKNOWN', evidence: ["only a field's value or the page's text changed"] };
  return {
    verdict: 'NO_CHANGE',
    evidence: [
      before.url ? 'the same URL' : 'the same window',
      `the same ${counted(after.rows.length, 'control')}`,
      'the same scroll position',
    ],
  };
}

/** The line for the model; empty when nothing could be compared. */
export function renderTransition({ verdict, evidence }: Transition, action: string): string {
  if (verdict === 'UNKNOWN') return '';
  if (verdict === 'CHANGED') return `VERIFIED: ${action} changed things — ${evidence.join('; ')}.`;
  return (
    `VERIFIED: NO_CHANGE — after ${action} the page is exactly as it was (${evidence.join(', ')}). ` +
    'If it was to change the page, pressing the same thing again will do nothing again: choose a different target, or take a screenshot and look before you choose.'
  );
}
