// A dictation that is an instruction is carried out instead of typed, or after the words that came before it.
import type { ActionPlan, ActionResult } from '../../../../shared/commands/action-plan.ts';
import { said, type Said } from '../../../../shared/language/said.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { resolveActionWithGroq } from '../../../speech/cleanup/calls/resolve-action.ts';
import { inQuotes, logger } from '../../../core/log/logger.ts';
import type { BranchEnd, SpokenDictation } from '../../../dictation/branches/spoken-dictation.ts';
import { dictationState } from '../../../dictation/session/state.ts';
import { commandContext } from '../recognise/context.ts';
import { parseAction } from '../recognise/decide.ts';
import { looksLikeCommand, sanitiseModelPlan } from '../recognise/model-plan.ts';
import { matchRingingAlarm } from '../recognise/notes.ts';
import { describeOutcome, failureLine, failureReason } from '../run/run-action.ts';
import { doneText } from '../tables/done-texts.ts';
import { resolveVoiceShortcut, runSaid } from '../shortcuts/service.ts';

const log = logger('action');

const LOGGED_WORDS_CHARS = 40;

async function askModel({ text, settings, focus, signal }: SpokenDictation): Promise<ActionPlan | null> {
  const proposal = await resolveActionWithGroq(settings, text, commandContext(focus), signal);
  if (!proposal) return null;
  const plan = sanitiseModelPlan(proposal, text);
  if (plan) log.info(`model: ${inQuotes(plan.label)} — ${plan.steps.length} step(s)`);
  else log.warn('model replied with a plan this app will not run — typing the text instead');
  return plan;
}

async function resolveAction(dictation: SpokenDictation): Promise<ActionPlan | null> {
  const { text, settings, focus } = dictation;
  const own = resolveVoiceShortcut(text);
  if (own) return own;
  const alarm = matchRingingAlarm(text);
  if (alarm) {
    logger('alarm').info(`${inQuotes(cutText(text, LOGGED_WORDS_CHARS))} — ${alarm.reason}`);
    return alarm;
  }
  if (!settings.voiceActionsEnabled) return null;
  const plan = parseAction(text, commandContext(focus));
  if (plan) log.info(`${inQuotes(plan.label)} — ${plan.reason}`);
  return plan ?? (settings.voiceActionsModelFallback && looksLikeCommand(text) ? askModel(dictation) : null);
}

function report(dictation: SpokenDictation, result: ActionResult, failure: Said): void {
  log.info(describeOutcome(result, result.label));
  const { ok, label, words } = result;
  dictation.showDone(ok ? (words ? doneText(words) : label) : '');
  if (!ok) dictation.showNotice(failure);
}

/** "Add that to my notes" means what was dictated last. */
function asNoted({ recognised: heard }: SpokenDictation, plan: ActionPlan): ActionPlan {
  const steps = plan.steps.map((step) => ({ ...step, heard }));
  return { ...plan, steps, precedingText: dictationState.lastTranscript };
}

async function runInstead(dictation: SpokenDictation, plan: ActionPlan): Promise<BranchEnd | undefined> {
  const result = await runSaid(plan.kind === 'note' ? asNoted(dictation, plan) : plan);
  const { ok, kind, label } = result;
  // Ordinary sentences begin with "start" or "run" too.
  if (!ok && kind === 'open') {
    log.info(`${inQuotes(label)} opened nothing — typing the words instead`);
    return undefined;
  }
  const entry = dictation.storeEntry(
    {
      rawText: dictation.text,
      correctedText: '',
      intent: 'action',
      intentReason: plan.reason,
      action: { kind, label, ok },
    },
    'save the command',
  );
  report(dictation, result, failureLine(result));
  return { entry };
}

export async function voiceActionBranch(dictation: SpokenDictation): Promise<BranchEnd | undefined> {
  const plan = await resolveAction(dictation);
  dictation.signal.throwIfAborted();
  if (!plan) return undefined;
  if (!plan.precedingText.trim()) return runInstead(dictation, plan);
  if (plan.kind === 'note') {
    const saved = await runSaid(plan);
    report(dictation, saved, said('Could not save that note — {reason}.', { reason: failureReason(saved) }));
    return {};
  }
  log.info(`deferred until after delivery — ${inQuotes(plan.label)}`);
  dictation.continueWith(plan.precedingText);
  dictation.deferredAction = { kind: plan.kind, label: plan.label, run: () => runSaid(plan) };
  return undefined;
}
