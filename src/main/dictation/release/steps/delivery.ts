// The words go to where they were spoken, and then an action that was spoken after them is run.
import { asSaid, fillPlaceholders, said } from '../../../../shared/language/said.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { sleep } from '../../../../shared/basics/time.ts';
import { notifyPracticeLanded } from '../../../core/account/handlers/onboarding.ts';
import { facts, inQuotes, logger } from '../../../core/log/logger.ts';
import { ON_CLIPBOARD, viaClipboard } from '../../../shell/delivery/deliver-text.ts';
import { deliverTranscript } from '../../../shell/delivery/deliver-transcript.ts';
import { sendChord } from '../../../shell/delivery/keys/keystrokes.ts';
import { dictationKeyIsUp } from '../../../shell/hotkeys/dispatch/keyboard.ts';
import { endTiming, mark, noteTiming } from '../../timing/records.ts';
import { barStatus } from '../../session/surroundings.ts';
import type { Release } from '../release.ts';

const log = logger('deliver');
const actionLog = logger('action');

/** The words have to be in the field before the action meets them. */
const ACTION_AFTER_DELIVERY_MS = 120;

/** True when the words reached a field. */
async function insertAtCursor(release: Release): Promise<boolean> {
  const { id, breaks, finalText, settings, target, origin, intent, entry } = release;
  const result = await deliverTranscript(breaks.opening + finalText, settings.deliveryMode, target, origin, {
    verbatim: intent.verbatim,
    closingBreaks: breaks.closing,
  });
  mark(id, 'deliver');
  noteTiming(id, { words: entry?.wordCount ?? 0 });
  endTiming(id);
  log.info(facts(result));
  const delivered = result.ok && !result.clipboardOnly;
  if (!delivered) log.warn('not typed — the text is on the clipboard and in history');
  release.delivery = result;
  return delivered;
}

async function leaveOnClipboard(release: Release): Promise<void> {
  const left = await viaClipboard(release.finalText, () => ON_CLIPBOARD);
  if (!left.ok && !release.isForPage) release.delivery = { ...left, ms: 0 };
}

/** Between words these are written, and on their own they are pressed: "Enter.", "Tab." */
const KEYS: Readonly<Record<string, string>> = { '\n': 'enter', '\t': 'tab', ' ': 'space' };

export async function deliverWords(release: Release): Promise<void> {
  const { text: heard, finalText: cleaned, settings, breaks } = release;
  if (!cleaned.trim() && !breaks.closing) {
    const key = KEYS[cleaned];
    await dictationKeyIsUp();
    if (key && !release.isForPage) await sendChord(key);
    return;
  }
  let delivered = false;
  if (settings.autoInsertAtCursor && !release.isForPage) delivered = await insertAtCursor(release);
  else await leaveOnClipboard(release);
  if (!delivered && release.entry)
    release.saveEntry({ ...release.entry, untyped: true }, 'note that nothing was typed');
  notifyPracticeLanded({ heard, cleaned, delivered });
}

export async function runDeferredAction(release: Release): Promise<void> {
  const { deferredAction: action, entry } = release;
  if (!action || !entry) return;
  await sleep(ACTION_AFTER_DELIVERY_MS);
  const { kind, label } = action;
  const { ok, error } = await action
    .run()
    .catch((thrown: unknown) => ({ ok: false, error: errorMessage(thrown) }));
  actionLog.info(
    `${ok ? 'ok' : 'FAILED'} — ${inQuotes(label)}${error ? `: ${fillPlaceholders(error)}` : ''}`,
  );
  release.saveEntry({ ...entry, action: { kind, label, ok } }, 'record the command outcome');
  if (!ok) {
    const reason = asSaid(error || said('nothing happened'));
    // The words have arrived, so a notice would stand beside their tick.
    barStatus(said("That didn't work — {reason}.", { reason }), 'failed');
  }
}
