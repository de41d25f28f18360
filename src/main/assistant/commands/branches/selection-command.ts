// Rewrites the selected text by a spoken instruction, and puts the rewrite in its place.
import type { DeliveryTarget } from '../../../../shared/focus/delivery.ts';
import type { FocusContext } from '../../../../shared/focus/focus-context.ts';
import { said, type Sayable } from '../../../../shared/language/said.ts';
import type { Settings } from '../../../../shared/settings/settings.ts';
import { withEdgesOf } from '../../../../shared/text/spacing.ts';
import { rewriteSelection } from '../../../speech/cleanup/calls/rewrite-selection.ts';
import { modelFailure } from '../../../core/account/local-api/process.ts';
import { inQuotes, logger } from '../../../core/log/logger.ts';
import { GroqAuthError } from '../../../core/routes/retry-rules.ts';
import { deliverText } from '../../../shell/delivery/deliver-text.ts';
import { dictationKeyIsUp } from '../../../shell/hotkeys/dispatch/keyboard.ts';

const log = logger('command');

export interface SelectionCommand {
  settings: Settings;
  instruction: string;
  selection: string;
  target: DeliveryTarget | null;
  focus: FocusContext | null;
  signal: AbortSignal;
}

interface Verdict {
  ok: boolean;
  /** A sentence for the user; after a plain success, the instruction. */
  message: Sayable;
  /** The rewrite, when there is one. */
  after?: string;
}

export interface SelectionCommandResult extends Required<Verdict> {
  instruction: string;
  before: string;
  ms: number;
}

async function rewriteInPlace({
  settings,
  instruction,
  selection,
  target,
  focus,
  signal,
}: SelectionCommand): Promise<Verdict> {
  if (!instruction)
    return { ok: false, message: said('Nothing was said — hold the key and say what to do with the text.') };
  if (!selection.trim())
    return {
      ok: false,
      message: said('Nothing was selected — highlight some text, then say what to do with it.'),
    };

  const surface = focus ? { process: focus.process, surface: focus.kind } : {};
  const rewrite = await rewriteSelection(settings, instruction, selection, surface, signal);
  signal.throwIfAborted();
  if (!rewrite)
    return { ok: false, message: modelFailure(said('Could not rewrite that — the text was left alone.')) };
  const after = withEdgesOf(selection, rewrite);
  if (after === selection) return { ok: true, message: said('No change needed'), after };

  await dictationKeyIsUp();
  const { ok, error, clipboardOnly, method } = await deliverText(after, target, {
    restoreClipboard: true,
    requireTextField: false,
  });
  if (!ok)
    return {
      ok,
      message: error || said('Could not replace the selection — the rewrite is on your clipboard.'),
      after,
    };
  if (clipboardOnly) return { ok, message: said('Rewrite copied — paste it where you want it'), after };
  log.info(`${inQuotes(instruction)} — ${selection.length} chars in, ${after.length} out, ${method}`);
  return { ok, message: instruction, after };
}

/** Expected failures are results. A cancel rejects. */
export async function runSelectionCommand(command: SelectionCommand): Promise<SelectionCommandResult> {
  const startedAt = Date.now();
  const instruction = command.instruction.trim();
  const verdict = await rewriteInPlace({ ...command, instruction }).catch((error: unknown): Verdict => {
    if (error instanceof GroqAuthError) return { ok: false, message: error.said };
    throw error;
  });
  return { after: '', ...verdict, instruction, before: command.selection, ms: Date.now() - startedAt };
}
