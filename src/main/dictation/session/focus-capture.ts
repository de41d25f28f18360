// Reads the focused window and field when a dictation begins, and decides where its words go back to.
import { MINUTE_MS } from '../../../shared/basics/time.ts';
import type { DeliveryTarget } from '../../../shared/focus/delivery.ts';
import type { FieldInfo, FocusContext } from '../../../shared/focus/focus-context.ts';
import { practiceFieldOpen } from '../../core/account/handlers/onboarding.ts';
import { logger } from '../../core/log/logger.ts';
import { getSettings } from '../../core/store/settings.ts';
import { getFieldInfo, getFocusContext } from '../../core/win32/focus.ts';
import { mainWindow } from '../../core/windows/main-window.ts';
import { focusedOwnTextField } from '../../shell/delivery/own-field.ts';
import { dictationState, type FocusCapture } from './state.ts';

const log = logger('context');

const EXTERNAL_TARGET_SHELF_LIFE_MS = 2 * MINUTE_MS;

function isOurOwnWindow(
  focus: Pick<FocusContext, 'exePath'> | null,
  field: Pick<FieldInfo, 'pid'> | null,
): boolean {
  if (field?.pid === process.pid) return true;
  return !!focus?.exePath && focus.exePath.toLowerCase() === process.execPath.toLowerCase();
}

function unreadable(what: 'window' | 'field'): (error: unknown) => null {
  return (error) => {
    log.warn(`could not read the focused ${what}:`, error);
    return null;
  };
}

function targetOf({ hwnd, process, fieldName, editable, isPassword }: FieldInfo): DeliveryTarget {
  return { hwnd: hwnd || null, process, fieldName, editable, isPassword };
}

async function inOwnWindow(focus: FocusContext | null): Promise<FocusCapture> {
  if (await focusedOwnTextField()) {
    log.info("Dorvane's own text field has focus — the words go there");
    return { focus, target: null, origin: 'own-field' };
  }
  const last = dictationState.lastExternalCapture;
  if (last && Date.now() - last.at < EXTERNAL_TARGET_SHELF_LIFE_MS) {
    const name = last.capture.target?.process || last.capture.focus?.process || 'the previous window';
    log.info(`Dorvane's own window had focus — sending this one back to ${name}`);
    return { ...last.capture, origin: 'own-window' };
  }
  log.info(
    "Dorvane's own window had focus and there is no recent window to go back to — the transcript will be left on the clipboard",
  );
  return { focus: null, target: null, origin: 'own-window' };
}

async function readFocus(): Promise<FocusCapture> {
  const [focus, field] = await Promise.all([
    getFocusContext().catch(unreadable('window')),
    getFieldInfo().catch(unreadable('field')),
  ]);
  const practising = practiceFieldOpen() && mainWindow()?.isFocused() === true;
  if (!practising && isOurOwnWindow(focus, field)) return inOwnWindow(focus);

  const capture = { focus, target: field && targetOf(field) };
  if (!practising) dictationState.lastExternalCapture = { capture, at: Date.now() };
  if (focus) {
    const anchor = focus.anchor?.source ?? 'none';
    log.info(`${focus.process} (${focus.kind}), field "${focus.fieldName}", anchor: ${anchor}`);
  }
  return { ...capture, origin: practising ? 'unknown' : 'external' };
}

export async function captureFocusContext(): Promise<FocusCapture> {
  dictationState.lastFocusContext = null;
  dictationState.lastDeliveryTarget = null;
  if (!getSettings().contextAwareness) return { focus: null, target: null };
  const capture = await readFocus();
  dictationState.lastFocusContext = capture.focus;
  dictationState.lastDeliveryTarget = capture.target;
  return capture;
}
