// Proofreads the selected text of any application in place, from a right-click or the fix key. One fix at a time.
import { platform } from '../../../../platform/current.ts';
import { sleep, type Timer } from '../../../../shared/basics/time.ts';
import type { FixProgress, FixState } from '../../../../shared/commands/fix-state.ts';
import type { Point } from '../../../../shared/geometry/rect.ts';
import { fillPlaceholders, said, type Said } from '../../../../shared/language/said.ts';
import { fixSelection } from '../../../speech/cleanup/calls/fix-selection.ts';
import { lacksLanguageModel } from '../../../core/account/local-api/process.ts';
import { logger } from '../../../core/log/logger.ts';
import { capabilityOn } from '../../../core/machine/capabilities.ts';
import { GroqAuthError } from '../../../core/routes/retry-rules.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { noteUse } from '../../../core/telemetry/usage.ts';
import { getSelectedText } from '../../../core/win32/focus.ts';
import { pressKeys } from '../../../core/win32/keys.ts';
import { toDip } from '../../../shell/panels/floating/work-area.ts';
import { warmConnection } from '../../../speech/transcription/cloud/warm-up.ts';
import { hideFixChip, isFixChipVisible, isOnFixChip, sendToFixChip, showFixChip } from './chip-window.ts';
import { correctLongSelection } from './pieces.ts';
import { readSelection, replaceSelection, type Selection } from './replace.ts';

const log = logger('fix');

const MIN_FIX_CHARS = 12;
const MAX_FIX_CHARS = 200_000;
const CHIP_TIMEOUT_MS = 12_000;
const MENU_CLOSE_MS = 90;
const REFUSAL_MS = 1800;

/** What the chip says at the end, and for how long. */
type Outcome = FixState & { message: Said; shownMs: number };

const OUTCOMES = {
  replaced: { phase: 'done', message: said('Fixed'), shownMs: 1300 },
  unchanged: { phase: 'unchanged', message: said('Already fine'), shownMs: 1800 },
  noAnswer: { phase: 'error', message: said('Could not fix that'), shownMs: 2200 },
  noModel: { phase: 'error', message: said('Needs a language model'), shownMs: 3000 },
  notPasted: { phase: 'error', message: said('Copied it instead'), shownMs: 2400 },
  notReplaced: { phase: 'error', message: said('Not replaced — copied'), shownMs: 2800 },
  signedOut: { phase: 'error', message: said('Sign in to Dorvane first'), shownMs: 3000 },
  fault: { phase: 'error', message: said('Could not fix that'), shownMs: 3000 },
} satisfies Record<string, Outcome>;

/** The selection that the chip was offered for. */
let armed: Selection | undefined;
let working = false;
let chipTimer: Timer | undefined;

export function dismissFixChip(): void {
  if (working) return;
  clearTimeout(chipTimer);
  armed = undefined;
  hideFixChip();
}

/** For a press of any mouse button but the right one, in physical pixels. */
export function dismissUnlessOnChip(at: Point): void {
  if (isFixChipVisible() && !isOnFixChip(toDip(at))) dismissFixChip();
}

function finishLater(ms: number): void {
  clearTimeout(chipTimer);
  chipTimer = setTimeout(dismissFixChip, ms).unref();
}

function showOutcome({ shownMs, ...state }: Outcome, selection?: Selection): void {
  // What was armed may have been replaced by now, and must never be fixed a second time.
  armed = undefined;
  sendToFixChip(state);
  const source = `${selection?.process || 'unknown app'}${selection?.viaClipboard ? ' (read by copying)' : ''}`;
  log.info(`${state.phase}: ${fillPlaceholders(state.message)} — ${source}`);
  finishLater(shownMs);
}

function refusalFor({ text }: Selection): Said | null {
  const chars = text.trim().length;
  if (chars === 0) return said('Nothing selected');
  if (chars < MIN_FIX_CHARS)
    return chars === 1 ? said('Only 1 character') : said('Only {n} characters', { n: chars });
  return chars > MAX_FIX_CHARS
    ? said('Too long — {n} characters', { n: chars.toLocaleString('en-US') })
    : null;
}

function offer(selection: Selection, at: Point): void {
  armed = selection;
  showFixChip(at);
  sendToFixChip({ phase: 'idle', chars: selection.text.trim().length });
  finishLater(CHIP_TIMEOUT_MS);
}

/** For a right-click, in physical pixels. It never touches the clipboard and never shows a message. */
export async function offerFix(at: Point): Promise<void> {
  if (working || !getSettings().fixOnRightClick || !capabilityOn('right-click-fix')) return;
  const selection = await getSelectedText();
  if (selection && !working && !refusalFor(selection)) offer(selection, toDip(at));
}

async function fix(selection: Selection, menuIsOpen: boolean): Promise<Outcome> {
  const chars = selection.text.trim().length;
  sendToFixChip({ phase: 'working', chars });
  if (menuIsOpen) {
    await pressKeys('escape');
    await sleep(MENU_CLOSE_MS);
  }
  const correct = (text: string) =>
    fixSelection(getSettings(), text, { process: selection.process, surface: 'unknown' });
  const showProgress = (progress: FixProgress) => sendToFixChip({ phase: 'working', chars, progress });
  const { text, incomplete } = await correctLongSelection(selection.text, correct, showProgress);
  if (text === selection.text) {
    if (!incomplete) return OUTCOMES.unchanged;
    return lacksLanguageModel() ? OUTCOMES.noModel : OUTCOMES.noAnswer;
  }
  return OUTCOMES[await replaceSelection(selection, text)];
}

/** Fixes the armed selection. Without `byHotkey` it is a click on the chip, with the context menu still open. */
export async function runFix(byHotkey?: { menuIsOpen: boolean }): Promise<void> {
  const selection = armed;
  if (!selection || working) return;
  working = true;
  clearTimeout(chipTimer);
  warmConnection();
  const outcome = await fix(selection, byHotkey?.menuIsOpen ?? true).catch((error: unknown) => {
    log.error('failed:', error);
    return error instanceof GroqAuthError ? OUTCOMES.signedOut : OUTCOMES.fault;
  });
  working = false;
  if (outcome.phase !== 'error') noteUse('fix', byHotkey ? 'hotkey' : 'chip');
  showOutcome(outcome, selection);
}

export async function fixFromHotkey(): Promise<void> {
  if (working) return;
  warmConnection();
  if (armed && isFixChipVisible()) return runFix({ menuIsOpen: true });
  const selection = await readSelection();
  if (working) return;
  const pointer = platform().screen.pointer();
  const refusal = refusalFor(selection);
  if (refusal) {
    showFixChip(pointer);
    return showOutcome({ phase: 'error', message: refusal, shownMs: REFUSAL_MS });
  }
  offer(selection, pointer);
  return runFix({ menuIsOpen: false });
}
