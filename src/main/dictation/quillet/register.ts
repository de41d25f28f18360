// Quillet, voice coding: its part in a dictation.
import { within } from '../../../shared/basics/time.ts';
import type { FocusContext } from '../../../shared/focus/focus-context.ts';
import { logger } from '../../core/log/logger.ts';
import { getFocusContext } from '../../core/win32/focus.ts';
import { readSelectionForQuillet } from '../branches/quillet-selection.ts';
import type { BranchEnd, SpokenDictation } from '../branches/spoken-dictation.ts';
import { spokenBranches, voiceCoding } from '../slots.ts';
import { quilletContext } from './context.ts';
import { armQuilletKey, disarmQuilletKey, quilletKeyArmed } from './key.ts';
import { projectFileNames } from './project/project-files.ts';
import { runQuillet } from './run-quillet.ts';
import { readQuilletCue } from './speech/cues.ts';
import { normalizeQuilletCue } from './speech/misheard-cues.ts';

const log = logger('quillet');

const FOCUS_REREAD_MS = 400;

/** People open the file that they mean while they are still talking. */
async function focusAtRelease({ focus, settings, text }: SpokenDictation): Promise<FocusContext | null> {
  if (settings.quillet === false || readQuilletCue(text).kind === 'none') return focus;
  const now = await within(
    FOCUS_REREAD_MS,
    getFocusContext().catch(() => null),
    null,
  );
  if (!now || (now.process === focus?.process && now.title === focus.title)) return focus;
  log.info(`the window changed while talking — ${focus?.process ?? 'unknown'} → ${now.process}`);
  return now;
}

async function voiceCodingBranch(dictation: SpokenDictation): Promise<BranchEnd | undefined> {
  const { text, settings, signal } = dictation;
  const result = await runQuillet({
    text,
    focus: await focusAtRelease(dictation),
    settings,
    verbatim: dictation.intent.kind === 'verbatim',
    armed: dictation.isForCode,
    signal,
    notice: (sentence) => dictation.showNotice(sentence),
    progress: (sentence) => dictation.showProgress(sentence),
    readSelection: readSelectionForQuillet,
  });
  signal.throwIfAborted();
  if (result?.kind === 'done') {
    log.info(result.reason);
    if (result.outcome) dictation.showDone(result.outcome);
    else dictation.showFinal('');
    return {};
  }
  if (result?.kind === 'code') {
    dictation.intent = {
      text: result.text,
      verbatim: true,
      kind: 'verbatim',
      literals: [result.text],
      reason: result.reason,
    };
  } else if (result) {
    dictation.continueWith(result.text);
    dictation.intent = { ...dictation.intent, literals: [...dictation.intent.literals, ...result.literals] };
  }
  return undefined;
}

export function registerQuillet(): void {
  spokenBranches.fill('voiceCoding', voiceCodingBranch);
  voiceCoding.fill({
    armQuilletKey,
    disarmQuilletKey,
    quilletKeyArmed,
    quilletContext,
    normalizeQuilletCue: (text, inCodeEditor) => normalizeQuilletCue(text, inCodeEditor).text,
    projectFileNames,
  });
}
