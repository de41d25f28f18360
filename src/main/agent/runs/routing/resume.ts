// Runs that the end of the program interrupted: offering them, and taking them up again.
import { OFFERED_AT_START, type ResumableRun } from '../../../../shared/agent/run-record.ts';
import { readBounds } from '../../../../shared/agent/safety/run-bounds.ts';
import { spokenAnswer } from '../../../../shared/agent/spoken/answers.ts';
import { normalizeForMatch } from '../../../../shared/language/arabic.ts';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import { inQuotes, logger } from '../../../core/log/logger.ts';
import { isContinuationRequest, matchCheckpoint } from '../../loop/checkpoints/continuation.ts';
import { describeCheckpoint } from '../../loop/checkpoints/resume-texts.ts';
import type { RunCheckpoint } from '../../loop/checkpoints/store.ts';
import { listTasks } from '../../store/routines.ts';
import { contained } from '../contained.ts';
import { deskEntry, dismissAgent, isLiveEntry, SOMETHING_BROKE } from '../desk/desk.ts';
import { inWords } from '../desk/voice.ts';
import type { RunAuthority } from '../request.ts';
import { agentFront } from '../slots.ts';
import { checkpointStore } from '../start/agent-task.ts';
import { startRun } from '../start/start-run.ts';

const log = logger('agent');

/** Also one that broke, while its card still asks whether to try again. */
function interrupted(): RunCheckpoint[] {
  return checkpointStore()
    .list()
    .filter(({ id }) => !isLiveEntry(deskEntry(id)));
}

/** Its routine takes it up by itself. */
const isTriedAgain = ({ taskId }: RunCheckpoint) =>
  listTasks().some(({ id, begun, retry }) => id === taskId && (begun ?? retry));

/** Those that somebody was watching. */
export function resumableRuns(): ResumableRun[] {
  return interrupted()
    .filter((checkpoint) => !checkpoint.unattended && !isTriedAgain(checkpoint))
    .map((checkpoint) => ({ id: checkpoint.id, label: inWords(describeCheckpoint(checkpoint)) }));
}

export function checkpointForRun(runId: string): RunCheckpoint | null {
  return (
    checkpointStore()
      .list()
      .find(({ id }) => id === runId) ?? null
  );
}

/** Starts the run again under its old id, and does not wait for it. Null when there is none to resume. */
export function resumeRun(
  which: { id: string } | { spoken: string },
  { origin, spokenLanguage }: RunAuthority = {},
): RunCheckpoint | null {
  const resume =
    'id' in which
      ? interrupted().find(({ id }) => id === which.id)
      : matchCheckpoint(which.spoken, interrupted());
  if (!resume) return null;
  const { task, taskId, unattended } = resume;
  log.info(`resuming ${inQuotes(fillPlaceholders(describeCheckpoint(resume)))}`);
  contained('a resumed run', () =>
    startRun(task, readBounds(resume), { taskId, unattended, resume, origin, spokenLanguage }),
  );
  return resume;
}

const ONLY_AGAIN =
  /^(?:(?:yes|ok|okay|please|just) )*(?:(?:try|do)(?: (?:it|that))? (?:once more|again)|retry|again)(?: please)?$|^(?:نعم |من فضلك )*(?:حاول|حاولي|جرب|جربي) (?:مجددا|مره اخري|مره ثانيه|ثانيه|تاني)$/u;

/** The words name no task of their own. */
export const asksOnlyAgain = (words: string) => ONLY_AGAIN.test(normalizeForMatch(words).toLowerCase());

const AGAIN = /\b(?:try|again|retry)\b|(?<!\p{L})(?:جرب|حاول|تاني|ثانية|أخرى)(?!\p{L})/iu;

/** Takes the answer to the "Try again?" of a run that broke: it goes on from where it was. */
export function answersBrokenRun(runId: string, words: string, said: RunAuthority): boolean {
  if (deskEntry(runId)?.view.phase !== 'error' || !checkpointForRun(runId)) return false;
  const answer = spokenAnswer(words, SOMETHING_BROKE.text);
  if (answer === 'no' || answer === 'stop') {
    dismissAgent(runId);
    return true;
  }
  const goesOn = answer === 'yes' || AGAIN.test(words) || isContinuationRequest(words);
  return goesOn && resumeRun({ id: runId }, said) !== null;
}

export function offerInterruptedRuns(): void {
  const runs = resumableRuns();
  if (runs.length === 0) return;
  log.info(`${runs.length} interrupted run(s) can be continued`);
  agentFront.current?.offerResumable(runs.slice(0, OFFERED_AT_START));
}
