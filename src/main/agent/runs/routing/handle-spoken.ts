// What becomes of a fresh request, spoken or typed, before it is a run.
import { resolveChoice } from '../../../../shared/language/languages.ts';
import { allowedScripts } from '../../../../shared/language/scripts.ts';
import { uiLanguageOf } from '../../../../shared/settings/settings.ts';
import { logger } from '../../../core/log/logger.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { isContinuationRequest } from '../../loop/checkpoints/continuation.ts';
import { nonRequestReason, noRequestLine } from '../../reasoning/triage/non-request.ts';
import { flashCardLine, isAgentRunning } from '../desk/desk.ts';
import type { RunRequest } from '../request.ts';
import { interceptors, routinesLink } from '../slots.ts';
import { noteRunApproval, snapshotSideNotes } from '../start/side-notes.ts';
import { startRun } from '../start/start-run.ts';
import { resumeRun } from './resume.ts';
import { saveSpokenTask, type SpokenAnswer, type SpokenOrigin } from './spoken-task.ts';

const log = logger('agent');

export interface SpokenOptions extends Pick<RunRequest, 'screen' | 'follows' | 'scopes'> {
  /** The conversation that the words came from, kept when they are saved as a routine. */
  origin?: SpokenOrigin | null;
}

/** `otherwise` says what happens next, for the log. */
export async function intercepted(
  name: Parameters<typeof interceptors.get>[0],
  text: string,
  withScreen: boolean,
  otherwise = 'treating the sentence as a task',
): Promise<boolean> {
  try {
    return (await interceptors.get(name)?.(text, withScreen)) ?? false;
  } catch (error) {
    log.warn(`the ${name} interceptor threw; ${otherwise}:`, error);
    return false;
  }
}

function dismissedAsNoise(text: string): boolean {
  const settings = getSettings();
  const reason = nonRequestReason(text, allowedScripts(resolveChoice(settings.language)));
  if (!reason) return false;
  log.info(`ignored a non-request: ${reason}`);
  flashCardLine(noRequestLine(uiLanguageOf(settings) === 'ar'));
  return true;
}

function soundsScheduled(text: string, withScreen: boolean): boolean {
  const routines = routinesLink.current;
  return (
    routines !== undefined && routines.looksScheduled(text) && !(withScreen && routines.asksAboutScreen(text))
  );
}

function resumedByWords(text: string): boolean {
  if (!isContinuationRequest(text) || isAgentRunning()) return false;
  if (resumeRun({ spoken: text })) return true;
  log.info(`"${text}" looked like a continuation, but nothing saved matched it`);
  return false;
}

/** True when the words were something other than a new task. */
async function takenElsewhere(text: string, withScreen: boolean): Promise<boolean> {
  return (
    (!withScreen && (await intercepted('voice-command', text, withScreen))) ||
    (await intercepted('jobs', text, withScreen)) ||
    intercepted('song', text, withScreen)
  );
}

/** The approval level was chosen for these words, and must not pass to the next request. */
function needsNoRun(): undefined {
  noteRunApproval(null);
  return undefined;
}

/**
 * Call `noteRunTrigger` first. Resolves when the request has been dealt with: to nothing when it needed no run,
 * and to null when its run did not start.
 */
export async function handleSpoken(
  words: string,
  { origin, ...request }: SpokenOptions = {},
): Promise<SpokenAnswer | null | undefined> {
  const text = words.trim();
  const restoreNotes = snapshotSideNotes();
  // A named agent's limits hold only in a run of its own. A shortcut, a job or a routine would be free of them.
  const divertible = !request.scopes;
  const withScreen = Boolean(request.screen);
  // Ahead of the test for noise, which a bare "okay" would not pass.
  if (text && divertible && routinesLink.current?.takeAnswer?.(text)) return needsNoRun();
  if (!text || dismissedAsNoise(text) || (divertible && (await takenElsewhere(text, withScreen))))
    return needsNoRun();

  restoreNotes();
  if (divertible && soundsScheduled(text, withScreen)) return saveSpokenTask(text, origin);
  if (divertible && !withScreen && resumedByWords(text)) return needsNoRun();
  const finished = await startRun(text, request);
  return finished && { ok: finished.ok, answer: finished.result, runId: finished.id };
}
