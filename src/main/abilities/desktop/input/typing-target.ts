// Sees to it that the agent's keystrokes go to the app that it means, and never to one of our own windows.
import { platform } from '../../../../platform/current.ts';
import { sleep } from '../../../../shared/basics/time.ts';
import type { ForegroundWindow } from '../../../../shared/focus/focus-context.ts';
import { programKind } from '../../../../shared/focus/programs.ts';
import { searchForm } from '../../../../shared/language/search.ts';
import { plainWords } from '../../../../shared/text/letters.ts';
import { getForegroundWindow } from '../../../core/win32/focus.ts';
import {
  isSameText,
  restoreClipboard,
  snapshotClipboard,
  type ClipboardSnapshot,
} from '../../../shell/delivery/clipboard-snapshot.ts';
import { forEachWindow } from '../../../shell/panels/floating/floating-window.ts';
import { bareProcess } from '../apps/names.ts';
import { focusWindow } from '../apps/windows.ts';

const REFOCUS_SETTLE_MS = 160;
const RESTORE_CLIPBOARD_AFTER_MS = 600;

const VS_CODE_NAMES = new Set(['vscode', 'vs code', 'visual studio code', 'code']);

const STILL_OURS =
  'Dorvane\'s own window still has the keyboard. Name the app to type into with "app" (for example "app": "Code"), or click into its text box first.';

type FrontWindow = Pick<ForegroundWindow, 'pid' | 'process' | 'title'>;
type TypingWay = 'paste' | 'keys';
type TypingPlan = { step: 'refocus'; app: string | null } | { step: 'type'; how: TypingWay };

export interface TypingTarget {
  ok: boolean;
  /** What was done first, or why the keyboard cannot be used. */
  note: string;
  how: TypingWay;
  process: string;
}

/** Whether a window is that of an app, as the model calls it. Any is when it names none. */
export function matchesApp(window: FrontWindow, app: string): boolean {
  const name = bareProcess(app);
  const owner = bareProcess(window.process);
  if (!name || owner === name) return true;
  // Word by word: "Word" is not in "Passwords".
  if (` ${plainWords(searchForm(window.title))} `.includes(` ${plainWords(searchForm(name))} `)) return true;
  return owner === 'code' && VS_CODE_NAMES.has(name);
}

function typingPlan(front: FrontWindow | null, ownPid: number, text: string, app = ''): TypingPlan {
  if (front && (front.pid === ownPid || !matchesApp(front, app)))
    return { step: 'refocus', app: app.trim() || null };
  // Editors complete and indent what is typed, and a line break sends their chat box, so they get text in one piece.
  return { step: 'type', how: front && text && programKind(front.process) === 'code' ? 'paste' : 'keys' };
}

/** Gives the note on what was done. */
async function refocus(app: string | null): Promise<Pick<TypingTarget, 'ok' | 'note'>> {
  if (app) {
    const focused = await focusWindow(app);
    if (focused.ok) return { ok: true, note: `brought ${app} to the front first` };
    const { message, hint = '' } = focused.error;
    return { ok: false, note: `no key was pressed, as ${app} is not in front. ${message} ${hint}`.trim() };
  }
  forEachWindow(platform().windows.all(), (own) => own.isFocused() && own.blur?.());
  return { ok: true, note: "Dorvane's own window had the keyboard, so it stepped aside first" };
}

/** Where the app does not come forward, the keys would go to whatever is in front: another chat, or a list of files. */
export async function prepareTypingTarget(text: string, app?: string): Promise<TypingTarget> {
  let front = await getForegroundWindow();
  let plan = typingPlan(front, process.pid, text, app);
  let note = '';
  if (plan.step === 'refocus') {
    const refocused = await refocus(plan.app);
    if (!refocused.ok) return { ...refocused, how: 'keys', process: front?.process ?? '' };
    note = refocused.note;
    await sleep(REFOCUS_SETTLE_MS);
    front = await getForegroundWindow();
    plan = typingPlan(front, process.pid, text);
  }
  const owner = front?.process ?? '';
  if (plan.step === 'refocus') return { ok: false, note: STILL_OURS, how: 'keys', process: owner };
  return { ok: true, note, how: plan.how, process: owner };
}

/** The text that is on the clipboard on loan, and what the user had there. */
let loan: { text: string; original: ClipboardSnapshot } | undefined;

/** Lends the clipboard to `action`, and gives it back a little later unless somebody has copied since. */
export async function withPastedText<Result>(text: string, action: () => Promise<Result>): Promise<Result> {
  const { clipboard } = platform();
  const found = await snapshotClipboard();
  // A paste that follows closely on another finds that one's text, which is not what the user copied.
  const lent = loan && isSameText(found.content.text ?? '', loan.text) ? loan : undefined;
  const current = { text, original: lent?.original ?? found };
  loan = current;
  await clipboard.writeText(text);
  try {
    return await action();
  } finally {
    setTimeout(() => {
      if (loan !== current) return;
      loan = undefined;
      void restoreClipboard(current.original, text);
    }, RESTORE_CLIPBOARD_AFTER_MS);
  }
}
