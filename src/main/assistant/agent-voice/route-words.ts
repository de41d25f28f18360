// Hands words to the one place that should take them: a question, a working run, a finished one, or a new request.
import type { AgentRun } from '../../../shared/agent/run.ts';
import { interjectionKind, type SpokenAnswer, spokenAnswer } from '../../../shared/agent/spoken/answers.ts';
import { routeSpoken } from '../../../shared/agent/spoken/route.ts';
import { said } from '../../../shared/language/said.ts';
import { inQuotes, logger } from '../../core/log/logger.ts';
import { notePossibleCorrection } from '../../core/telemetry/skill-ledger.ts';
import { contained } from '../../agent/runs/contained.ts';
import { agentDesk, deskEntry, toldLast } from '../../agent/runs/desk/desk.ts';
import { followUpTarget } from '../../agent/runs/desk/follow-up.ts';
import { answerToCard, messageRun } from '../../agent/runs/desk/messages.ts';
import { speakResult } from '../../agent/runs/desk/voice.ts';
import type { FollowUpContext } from '../../agent/loop/task.ts';
import type { SpokenRequest } from '../../agent/runs/request.ts';
import { replyToCodingAgent } from '../../agent/runs/routing/coding-reply.ts';
import {
  answerQuestion,
  continueConversation,
  finishedRunContext,
  recalledContext,
} from '../../agent/runs/routing/conversation.ts';
import { handleSpoken, intercepted } from '../../agent/runs/routing/handle-spoken.ts';
import { answerTo } from '../../agent/runs/routing/spoken-task.ts';
import { routinesLink } from '../../agent/runs/slots.ts';
import { showHearing } from './card-presence.ts';
import { pointsAtSomething } from './pointing-words.ts';
import { lacksBrowser } from './waiting-tasks.ts';

const log = logger('agent');

const SHORT_ID_CHARS = 8;
const UNCLEAR_MS = 8000;

interface Utterance {
  words: string;
  /** The sentence opened with "follow up". */
  followUp: boolean;
  /** The run that the microphone was opened for. */
  replyTo: string | null;
  /** When the person began to speak. */
  saidAt: number;
  request: Pick<SpokenRequest, 'trigger' | 'screen' | 'spokenLanguage' | 'heard'>;
}

/**
 * Where words can go. Whether to save a routine is asked by no run, so words that are no answer to that are a follow-up to
 * it, or a request of their own.
 */
function runsToRoute(): AgentRun[] {
  const asksToSave = ({ id, phase }: AgentRun) =>
    phase === 'ask' && routinesLink.current?.asksToSave?.(id) === true;
  return agentDesk().runs.map((run) =>
    asksToSave(run) ? { ...run, phase: 'done', result: run.question } : run,
  );
}

/**
 * Thanks for a result need no answer, which would take its place before it is read. "Great" may be a yes to what that asks
 * or offers.
 */
const onlyThanks = (words: string, { asked, result }: FollowUpContext) =>
  !asked && !/[?؟]/.test(result) && interjectionKind(words) === 'thanks';

async function followUpOn(runId: string, { words, followUp, replyTo, request }: Utterance): Promise<boolean> {
  const context = finishedRunContext(runId);
  if (!context) return false;
  if (onlyThanks(words, context)) return true;
  log.info(`follow-up to a finished run — continuing ${inQuotes(context.task)} on the same card`);
  const aimed = replyTo !== null || followUp;
  const { screen, spokenLanguage } = request;
  return continueConversation(runId, words, {
    spokenLanguage,
    screen: screen?.isAskedAbout || (!aimed && pointsAtSomething(words, true)) ? screen : null,
    unaimed: !aimed,
  });
}

async function followUpWithoutCard(runId: string, { words, request }: Utterance): Promise<boolean> {
  const context = finishedRunContext(runId);
  if (!context) return false;
  if (onlyThanks(words, context)) return true;
  log.info(`follow-up to ${inQuotes(context.task)} — its card had gone, the conversation had not`);
  return continueConversation(runId, words, { spokenLanguage: request.spokenLanguage });
}

const isYesOrNo = (answer: SpokenAnswer | null) => answer === 'yes' || answer === 'no';

/** Whether the words are a yes or a no to one of the cards that wait. */
export function answersCard(words: string): boolean {
  const cards = agentDesk().runs.flatMap(({ confirm }) => confirm ?? []);
  return cards.some((card) => isYesOrNo(answerToCard(words, card)));
}

/** The agent's key and the wake word only guess at a run. Other words are said to the one that they name. */
function isAimed({ replyTo, saidAt, request }: Utterance): boolean {
  if (!replyTo) return false;
  const { toldAt = 0, view } = deskEntry(replyTo) ?? {};
  const hasEnded = view === undefined || view.phase === 'done' || view.phase === 'error';
  return (hasEnded || request.trigger === 'follow_up') && toldAt <= saidAt;
}

function tellUnclear(words: string): void {
  log.info('a yes or a no that could mean several things was not taken');
  const line = said('I am not sure which one you mean. Please answer it on its card.');
  showHearing(line, UNCLEAR_MS);
  speakResult(answerTo(words, line).answer);
}

/**
 * The run that the words are for. While a card waits, a yes or a no counts only where it can mean one thing, as it may
 * send, pay or delete. Null when it has been dealt with.
 */
async function runMeant(utterance: Utterance): Promise<{ runId: string | null } | null> {
  const { words, replyTo, saidAt, request } = utterance;
  if (isAimed(utterance) || !answersCard(words)) return { runId: replyTo };
  const [only, another] = toldLast(saidAt) ?? [];
  if (only && !another) return { runId: only.id };
  if (!another || !(await intercepted('jobs', words, request))) tellUnclear(words);
  return null;
}

async function takenByEarlierRun(utterance: Utterance): Promise<boolean> {
  const { words, followUp, request } = utterance;
  if (utterance.replyTo && replyToCodingAgent(utterance.replyTo, words)) return true;
  const meant = await runMeant(utterance);
  if (!meant) return true;
  const replyTo = meant.runId;
  const facts = { sentence: words, recent: followUpTarget() };
  // A job hears nothing but answers, unless somebody speaks to its card.
  const isAnswer = spokenAnswer(words) !== null;
  const isSaidTo = ({ id, background, phase }: AgentRun) =>
    id === replyTo || isAnswer || !background || phase === 'ask' || phase === 'done' || phase === 'error';
  const route = routeSpoken(runsToRoute().filter(isSaidTo), replyTo, followUp, facts);
  notePossibleCorrection(route.kind === 'new' ? replyTo : route.runId, words);
  // Going on with a finished run takes another one, which waits for the browser as the first would.
  if ((route.kind === 'new' || route.kind === 'follow') && lacksBrowser()) return false;
  if (route.kind === 'new') return replyTo !== null && followUpWithoutCard(replyTo, utterance);
  if (route.kind === 'steer') return messageRun(route.runId, words);
  if (route.kind === 'follow') return followUpOn(route.runId, utterance);
  log.info(`answering the question run ${route.runId} asked`);
  await answerQuestion(route.runId, words, { spokenLanguage: request.spokenLanguage });
  return true;
}

export async function routeWords(utterance: Utterance): Promise<void> {
  if (await takenByEarlierRun(utterance)) return;
  await handleSpoken(utterance.words, utterance.request);
}

/** False when there is neither such a run nor a conversation of it. */
export function deliverTyped(runId: string, text: string): boolean {
  if (!text.trim()) return false;
  const route = routeSpoken(runsToRoute(), runId);
  if (route.kind === 'answer') {
    contained('a typed answer', () => answerQuestion(route.runId, text));
    return true;
  }
  if (messageRun(runId, text)) return true;
  const context = recalledContext(runId);
  if (!context) {
    log.warn(
      `a message typed at run ${runId.slice(0, SHORT_ID_CHARS)} has no conversation context — reply not sent`,
    );
    return false;
  }
  log.info(`typed follow-up to ${inQuotes(context.task)} — continuing it on the same card`);
  contained('a typed follow-up', () => continueConversation(runId, text));
  return true;
}
