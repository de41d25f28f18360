// The model's word that it is done, or that it must ask, is checked before the run takes it.
import { unverifiedRealWorld } from '../../../../shared/agent/safety/real-world.ts';
import { inQuotes, logger } from '../../../core/log/logger.ts';
import { unverifiableNote } from '../../reasoning/goal/coverage.ts';
import { MAX_DONE_REFUSALS } from '../../reasoning/goal/goal.ts';
import { renderRefusal, renderReplan } from '../../reasoning/goal/render.ts';
import { isOwnWork } from '../../reasoning/goal/signals.ts';
import {
  blockRemaining,
  leaveOutRemaining,
  leavesOnlyDoubted,
  verifyGoal,
} from '../../reasoning/goal/verdict.ts';
import { admitsGap } from '../../reasoning/outcome/outcome.ts';
import { misheardRequestNudge, refusesSpokenRequest } from '../../reasoning/triage/non-request.ts';
import { permissionNudge, refusesOwnAction } from '../../safety/refusals.ts';
import { blindReply } from '../../safety/reply-guard.ts';
import { nameSources } from '../../tools/cited-sources.ts';
import { headline, joinNotes, sendBack } from '../channels.ts';
import { stepsGiven } from '../finish/left-behind.ts';
import { type Flow, NEXT_TURN } from '../flow.ts';
import { covers } from '../grants.ts';
import { allowance, type RunSession } from '../session.ts';
import { type DoneCheck, doneChecks } from '../slots.ts';
import { actingSteps, failedAtEnd, stepFacts } from '../standing.ts';
import { goneAgain, lookForFiles } from '../steps/look-for-files.ts';
import { heardUser } from '../turn/hear-user.ts';
import type { Turn } from '../turn/turn.ts';
import { lostDocumentText, restoreLostDocuments } from './lost-documents.ts';
import { sendingUnshown, takeSeenWords, wasSeenToGo } from './seen-words.ts';
import { weighAnswer } from './weigh-answer.ts';

const log = logger('agent');

const MAX_REPLY_HOLDS = 2;
const UNVERIFIABLE_NOTES = 2;
const NOTHING_DONE =
  'NOTHING WAS DONE YET. Your answer speaks as if it were, but no step of this run has changed anything, and nothing that you looked at shows that it is so already. ' +
  'Do now what was asked, or look whether it is so. If it cannot be done, say done and tell the user so.';

/** `text` when the check may still send an answer back in this run. */
function once(run: RunSession, check: string, text: string | null): string | null {
  if (!text || !allowance(run, check)) return null;
  log.info(`"done" sent back — ${check}`);
  return text;
}

function misheardRequest(run: RunSession, answer: string): string | null {
  const { task } = run.task;
  const misheard = run.steps.length === 0 && refusesSpokenRequest(answer, task);
  return once(run, 'a request was heard', misheard ? misheardRequestNudge(task) : null);
}

/** A text that was asked for may decline in the person's name: "Hi Sara, I can't make it tonight". */
function ownRequestRefused(run: RunSession, answer: string): string | null {
  const refuses = run.worth !== 'words' && refusesOwnAction(answer, run.asked, actingSteps(run).length);
  return once(
    run,
    "the request is the person's own to make",
    refuses ? permissionNudge(run.asked, covers(run, 'act', 'delete')) : null,
  );
}

/** Many an order gets no number. Then the page's own words are its receipt. */
function realWorldUnproved(run: RunSession, answer: string): string | null {
  const unseen = [...run.realWorldApproved].filter((kind) => kind !== 'payment' || !wasSeenToGo(run));
  return once(run, 'a call, payment or hire with no proof named', unverifiedRealWorld(answer, unseen));
}

function madeFileGone(run: RunSession): string | null {
  const gone = goneAgain(run).join(', ');
  return once(
    run,
    'a file that it made is gone again',
    gone &&
      `GONE AGAIN: ${gone}. It was there after your step, and is not now. Unless you took it away yourself, a virus scanner may have: ` +
        'do not call it done. Make it once more, or tell the user that it is missing, and why that may be.',
  );
}

function longItemsUnproved(run: RunSession): string | null {
  const check = 'items ticked in TASK.md with no evidence behind them';
  return run.long && !run.used.has(check)
    ? once(run, check, run.long.doneGate(run.todo, stepFacts(run)))
    : null;
}

/** Uses up one of the refusals that "done" and "ask" share. They are saved with the goal, so a resumed run has no more. */
function mayRefuse(run: RunSession): boolean {
  if (run.goal.doneRefusals >= MAX_DONE_REFUSALS) return false;
  run.goal.doneRefusals++;
  run.thinking.signals.declined = true;
  return true;
}

/** An answer that says itself what is missing, or why that was never asked for, is an honest end. */
function goalUnproved(run: RunSession, answer: string, notAsked: boolean): string | null {
  lookForFiles(run, answer);
  const verdict = verifyGoal(run.goal);
  const isHonest = notAsked || admitsGap(answer);
  if (verdict.status !== 'NOT_COMPLETE' || isHonest || !mayRefuse(run)) return null;
  log.info(`"done" sent back — nothing shows that: ${verdict.missing.join('; ')}`);
  const used = new Set(actingSteps(run).flatMap(({ ok, tool }) => (ok ? tool : [])));
  const notes = [...used].map(unverifiableNote).filter(Boolean);
  return joinNotes([renderRefusal(run.goal, verdict), ...notes.slice(0, UNVERIFIABLE_NOTES)]);
}

/**
 * What else is proved says nothing of a reminder that was not set. There are too many ways to say so, and only the model
 * can tell whether the answer does.
 */
async function saysMoreThanWasDone(
  run: RunSession,
  answer: string,
  notAsked: boolean,
): Promise<string | null> {
  run.worth = await weighAnswer(run, answer, notAsked);
  const failed = failedAtEnd(run);
  if (!failed) return once(run, 'nothing was changed', run.worth === 'claimed' ? NOTHING_DONE : null);
  const isHidden = run.worth === 'claimed' || run.worth === 'done';
  const objection = once(
    run,
    'the last step that was to change something failed',
    isHidden
      ? `YOUR LAST STEP FAILED, and your answer does not say so. Nothing was done in place of ${failed.action}. ` +
          'Read again what it answered, and see to it now. If it cannot be done, say done and tell the user what was not done.'
      : null,
  );
  // It speaks against the answer, unless the model finds that all was done.
  if (run.worth === 'claimed') run.worth = 'part';
  return objection;
}

function sendingNotShown(run: RunSession, answer: string): string | null {
  const check = 'nothing shows that it was sent';
  return once(run, check, sendingUnshown(run, answer, !run.used.has(check)));
}

function slotted(name: Parameters<typeof doneChecks.get>[0]): DoneCheck {
  return (run, answer) => doneChecks.get(name)?.(run, answer) ?? null;
}

/** In order; the first that gives a text ends the turn. */
const DONE_CHECKS: readonly ((
  run: RunSession,
  answer: string,
  notAsked: boolean,
) => string | null | Promise<string | null>)[] = [
  misheardRequest,
  slotted('codingClaim'),
  realWorldUnproved,
  slotted('replication'),
  lostDocumentText,
  madeFileGone,
  longItemsUnproved,
  sendingNotShown,
  goalUnproved,
  saysMoreThanWasDone,
  // It goes by what the answer was found to be worth.
  ownRequestRefused,
];

/** What nothing has shown by the end was either never asked of the run, or is given up. */
function closeGoal(run: RunSession): void {
  if (verifyGoal(run.goal).status !== 'NOT_COMPLETE') return;
  if (run.worth !== 'done' && run.worth !== 'words')
    return blockRemaining(run.goal, 'the run ended without anything confirming it');
  const left = leaveOutRemaining(run.goal).map(({ text }) => text);
  log.info(`all that was asked is done, so this does not apply: ${inQuotes(left.join('; '))}`);
}

/** Nothing that the person says while the model writes its last words may be lost with the run. */
async function saidMeanwhile(run: RunSession, ending: 'done' | 'ask'): Promise<boolean> {
  const hasSpoken = await heardUser(run);
  if (hasSpoken) log.info(`"${ending}" held back — the user has said something that the model has not seen`);
  return hasSpoken;
}

export async function concludeDone(
  run: RunSession,
  { action: { done, seen, notAsked = false, learn = false } }: Turn,
): Promise<Flow> {
  if (!done) return null;
  run.hasToldOfPerson ||= learn;
  if (seen) takeSeenWords(run, seen);
  const leavesNothing = notAsked || leavesOnlyDoubted(run.goal);
  for (const check of DONE_CHECKS) {
    const objection = await check(run, done, leavesNothing);
    if (objection) return sendBack(run, objection);
  }
  if (await saidMeanwhile(run, 'done')) return NEXT_TURN;
  const text = joinNotes([nameSources(done, run.cited), ...(await restoreLostDocuments(run, done))]);
  closeGoal(run);
  return { kind: 'done', text };
}

export async function concludeAsk(run: RunSession, { action: { ask, options } }: Turn): Promise<Flow> {
  if (!ask) return null;
  if (await saidMeanwhile(run, 'ask')) return NEXT_TURN;
  const needless = !run.task.unattended && verifyGoal(run.goal).status === 'NOT_COMPLETE' && isOwnWork(ask);
  if (!needless || !mayRefuse(run)) return { kind: 'ask', text: ask, options };

  log.info(`a question sent back as the run's own work: ${inQuotes(headline(ask))}`);
  return sendBack(
    run,
    joinNotes([
      `NOT A QUESTION FOR THE USER. You asked: "${ask}"`,
      'That is ordinary computer work and it is yours to do. The user stopped what they were doing to give you this task; going back to them to finish it is the one outcome worth less than failing.',
      renderReplan(run.goal, 'refused'),
      "Ask only what nobody but the user knows or may decide — which person or file is meant, a password, a CAPTCHA, a code from somebody's phone, a decision with money or consequences attached. " +
        'Not because two controls look alike: look closer, or try one and check what happened.',
    ]),
  );
}

/** A conversation is read before it is answered. */
export function holdBlindReply(run: RunSession, { action }: Turn): Flow {
  if (run.policy.mode === 'ask') return null;
  const objection = blindReply(action.steps, stepsGiven(run), {
    words: [action.confirm?.title],
    page: run.seen.page,
  });
  if (!objection || !allowance(run, 'replyHold', MAX_REPLY_HOLDS)) return null;
  log.info(`a reply held until its conversation is read (${run.used.get('replyHold')}/${MAX_REPLY_HOLDS})`);
  return sendBack(run, objection);
}
