// Lands a finished dictation where the user was writing: in a field of our own, typed, pasted, or at the least
// on the clipboard.
import { MINUTE_MS, sleep } from '../../../shared/basics/time.ts';
import type { AppWindow } from '../../../platform/windows.ts';
import type { DeliveryOrigin, DeliveryResult, DeliveryTarget } from '../../../shared/focus/delivery.ts';
import type { Settings } from '../../../shared/settings/settings.ts';
import { trimEndOf } from '../../../shared/text/spacing.ts';
import { splitWords } from '../../../shared/text/strings.ts';
import { practiceFieldOpen } from '../../core/account/handlers/onboarding.ts';
import { windowInFront, type Place } from '../../core/input/before-cursor.ts';
import { logger } from '../../core/log/logger.ts';
import { isWindows } from '../../core/machine/os.ts';
import { getSettings } from '../../core/store/settings.ts';
import { getFieldInfo } from '../../core/win32/focus.ts';
import { typeInto } from '../../core/win32/keys.ts';
import { mainWindow } from '../../core/windows/main-window.ts';
import { endsWithSubmit } from '../../language/text/format/keys.ts';
import { dictationKeyIsUp } from '../hotkeys/dispatch/keyboard.ts';
import { lettersAreGone } from '../hotkeys/dispatch/typed-letters.ts';
import { restoreClipboard, snapshotClipboard, type ClipboardSnapshot } from './clipboard-snapshot.ts';
import { withClipboardTurn } from './clipboard-turns.ts';
import {
  CLIPBOARD_RESTORE_DELAY_MS,
  IN_FIELD,
  ON_CLIPBOARD,
  pasteText,
  viaClipboard,
  type Delivery,
  type PasteOptions,
} from './deliver-text.ts';
import { clearHeld, holdText } from './held-text.ts';
import { sendEnterKeystroke } from './keys/keystrokes.ts';
import { focusedOwnTextField, focusedOwnWindow, insertIntoOwnField, isOutsideFields } from './own-field.ts';
import { decideDeliveryTarget, deliveryAtEnd } from './route.ts';
import { setApart, whileWriting } from './set-apart.ts';

const log = logger('deliver');

/** The longest text that is typed key by key, in UTF-16 units. */
const TYPE_LIMIT = 600;
/** The paste has to be in the field before Enter sends it. */
const ENTER_AFTER_PASTE_MS = 250;
const FIELD_READ_MS = 300;
const PASSWORD_KEPT_MS = MINUTE_MS;

const BY_KEYSTROKES = 'keystrokes (SendInput)';

interface Dictation {
  text: string;
  /** Nothing may be added to the text. */
  verbatim: boolean;
  /** Enter follows the text. */
  submit: boolean;
  mode: Settings['deliveryMode'];
}

async function pressEnter(): Promise<boolean> {
  const pressed = await sendEnterKeystroke();
  if (!pressed) log.warn('the text went in, but Enter could not be pressed');
  return pressed;
}

/**
 * Null when nothing was typed, so that pasting is safe. Where a window comes up meanwhile, the letters still to come would
 * press its buttons.
 */
async function typeOut({ text, submit }: Dictation, target: DeliveryTarget | null): Promise<Delivery | null> {
  await dictationKeyIsUp();
  const { outcome, rest } = await typeInto(target?.hwnd || 'front', text);
  if (outcome === 'typed') {
    return { ...IN_FIELD, method: submit && (await pressEnter()) ? 'keystrokes + Enter' : BY_KEYSTROKES };
  }
  if (outcome === 'not-typed') {
    log.warn('keystroke injection failed — falling back to clipboard paste');
    return null;
  }
  if (rest) {
    log.warn('another window came to the front — what the first one lacks is on the clipboard');
    return viaClipboard(rest, () => ({
      ...ON_CLIPBOARD,
      ok: false,
      method: BY_KEYSTROKES,
      reason: 'focus-changed',
    }));
  }
  log.warn('the helper did not confirm the typing — not pasting, in case the text is already there');
  return viaClipboard(text, () => ({
    ...ON_CLIPBOARD,
    ok: false,
    method: BY_KEYSTROKES,
    reason: 'helper-silent',
  }));
}

async function typeOrPaste(
  dictation: Dictation,
  target: DeliveryTarget | null,
  options: PasteOptions,
): Promise<Delivery> {
  const { text, submit, mode } = dictation;
  const isTypable = text.length <= TYPE_LIMIT && !text.includes('\n') && !target?.isPassword;
  const typed =
    mode !== 'paste' && isWindows() && !options.refocus && isTypable && (await typeOut(dictation, target));
  if (typed) return typed;

  const pasted = await pasteText(text, target, options);
  if (!submit || !pasted.ok || pasted.clipboardOnly) return pasted;
  await sleep(ENTER_AFTER_PASTE_MS);
  return (await pressEnter()) ? { ...pasted, method: `${pasted.method} + Enter` } : pasted;
}

function holdForPasteButton(text: string): Promise<Delivery> {
  holdText(text);
  log.info(`held — no text box in front (${splitWords(text).length} words)`);
  return viaClipboard(text, () => ({
    ...ON_CLIPBOARD,
    method: 'held',
    reason: 'no-text-field',
    offerPaste: true,
  }));
}

/** After Enter, the next dictation begins a line or a message of its own. */
async function writeInto(
  place: Place,
  dictation: Dictation,
  inFront: Place | undefined,
  write: (words: Dictation) => Promise<Delivery>,
): Promise<Delivery> {
  const { text: said, submit, verbatim } = dictation;
  const text = verbatim ? said : await setApart(place, said, inFront);
  return whileWriting(place, submit ? `${text}\n` : text, () => write({ ...dictation, text }));
}

/** Whatever the settings say. One that could not be put in its field waits a while, for the user to paste it. */
function takeOffClipboard(found: ClipboardSnapshot, password: string, { clipboardOnly }: Delivery): void {
  const afterMs = clipboardOnly ? PASSWORD_KEPT_MS : CLIPBOARD_RESTORE_DELAY_MS;
  setTimeout(() => void restoreClipboard(found, password), afterMs).unref();
}

async function typeIntoOwnField(window: AppWindow, { text, submit }: Dictation): Promise<Delivery> {
  const ok = await insertIntoOwnField(window, text, submit);
  return { ...IN_FIELD, ok, method: `Dorvane field (insertText)${submit ? ' + Enter' : ''}` };
}

/** Where it is not certain, the words are pasted all the same. */
async function isPracticeFieldInFront(): Promise<boolean> {
  const window = practiceFieldOpen() ? mainWindow() : undefined;
  return window?.isFocused() === true && !(await isOutsideFields(window));
}

async function deliver(
  dictation: Dictation,
  captured: DeliveryTarget | null,
  origin: DeliveryOrigin,
  settings: Settings,
): Promise<Delivery> {
  const { text } = dictation;
  // Meanwhile a dialog may have come up, or the focus have moved to a text that can only be read.
  const reading = focusedOwnWindow() ? null : getFieldInfo(FIELD_READ_MS);
  const ownField = await focusedOwnTextField();
  const allowOwnWindow = await isPracticeFieldInFront();
  const { route, hwnd, refocus, reason, why } = decideDeliveryTarget(
    { origin, hwnd: captured?.hwnd },
    {
      ownWindowFocused: focusedOwnWindow() !== undefined,
      ownTextFieldFocused: ownField !== undefined,
      allowOwnWindow,
    },
    settings.pasteTarget === 'start' ? 'start' : 'current',
  );
  if (route === 'clipboard' || refocus) log.info(why);

  if (ownField) {
    const place = windowInFront() ?? ownField;
    const typed = await writeInto(place, dictation, place, (words) => typeIntoOwnField(ownField, words));
    if (typed.ok) return typed;
  }
  if (route !== 'paste')
    return viaClipboard(text, () => ({ ...ON_CLIPBOARD, reason: reason ?? 'own-field-failed' }));

  // On a button, say, the words would go nowhere, and their letters could press others.
  const inFront = (await reading) ?? null;
  const isElsewhere = hwnd !== null && inFront?.hwnd !== hwnd;
  const isWhereItBegan = captured?.hwnd === inFront?.hwnd && captured?.editable !== false;
  const atEnd = isElsewhere ? 'type' : deliveryAtEnd(inFront, isWhereItBegan);
  if (atEnd === 'hold') return holdForPasteButton(text);
  if (atEnd === 'offer') holdText(text);
  else clearHeld();

  const options = { restoreClipboard: settings.clipboardRestore === true, allowOwnWindow, refocus };
  // Also when it goes to wherever the cursor is: a window that has opened by itself since the last one begins anew.
  const place = captured?.hwnd || inFront?.hwnd || windowInFront();
  const target = hwnd ? captured : null;
  const isSecret = target?.isPassword === true || inFront?.isPassword === true;
  const found = isSecret && (await snapshotClipboard());
  // A blank before it would be a part of a password.
  const words = isSecret ? { ...dictation, verbatim: true } : dictation;
  const delivery = await writeInto(place, words, inFront?.hwnd, (spaced) =>
    typeOrPaste(spaced, target, options),
  );
  if (found) takeOffClipboard(found, text, delivery);
  if (atEnd !== 'offer' || !delivery.ok) return delivery;
  log.info('pasted with no caret in sight — offering Paste on the bar');
  return { ...delivery, offerPaste: true };
}

/**
 * `target` and `origin` are what was captured when the dictation began. A line break at the end of the text is a spoken Enter,
 * and those that end the text are handed over apart. Never rejects.
 */
export async function deliverTranscript(
  finalText: string,
  mode: Settings['deliveryMode'],
  target: DeliveryTarget | null = null,
  origin: DeliveryOrigin = target ? 'external' : 'unknown',
  { verbatim = false, closingBreaks = '' } = {},
): Promise<DeliveryResult> {
  const startedAt = Date.now();
  await dictationKeyIsUp();
  await lettersAreGone();
  const settings = getSettings();
  const submit =
    settings.submitMode === 'always' || (settings.submitMode === 'spoken' && endsWithSubmit(finalText));
  const text = trimEndOf(finalText, /\n/) + (submit ? '' : closingBreaks);
  const delivery = await withClipboardTurn(() =>
    deliver({ text, submit, mode, verbatim }, target, origin, settings),
  );
  return { ...delivery, ms: Date.now() - startedAt };
}
