// Gets the approval that a batch needs at the run's level: without asking, by a card, or not at all.
import { hash, randomUUID } from 'node:crypto';
import type { AgentAction, ToolCall } from '../../../../shared/agent/action.ts';
import {
  cardWithTexts,
  type ConfirmCard,
  inPlainSight,
  type SendPreview,
} from '../../../../shared/agent/confirm-card.ts';
import { calledBy } from '../../../../shared/agent/run.ts';
import { sayStep, type StepPhrase } from '../../../../shared/agent/step-texts.ts';
import type { UiLanguage } from '../../../../shared/settings/settings.ts';
import { approvalRules } from '../../../../shared/agent/safety/approval-levels.ts';
import { UNREAD } from '../../../../shared/agent/safety/press.ts';
import { UNPRICED } from '../../../../shared/agent/safety/real-world.ts';
import { factsOf } from '../../../../shared/agent/tool-facts.ts';
import { withoutValues } from '../../../../shared/credentials/secret-fields.ts';
import { toText, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { fillPlaceholders, joined, type Said, said } from '../../../../shared/language/said.ts';
import { collapseSpaces, upperFirst } from '../../../../shared/text/strings.ts';
import { logger } from '../../../core/log/logger.ts';
import { toolUnavailable } from '../../../core/machine/capabilities.ts';
import { withBoundTab } from '../../model/aim/tab-binding.ts';
import { hasThoughtEnough } from '../../model/thinking.ts';
import { signatureOf } from '../../reasoning/limits/signature.ts';
import { deletesSomething } from '../../safety/always-ask.ts';
import { refusedAnyway } from '../../safety/places.ts';
import { actOfStep } from '../../safety/pressed-step.ts';
import { repeatKey } from '../../safety/shell/repeats.ts';
import { safeTwin } from '../../safety/shell/safe-twin.ts';
import { applySendEdit, besidePreview, missingText, sendPreviewFor } from '../../safety/send-preview.ts';
import {
  approvalSubject,
  decideTurn,
  type TurnDecision,
  type TurnFacts,
} from '../../safety/turn-approval.ts';
import {
  noteRealWorldSpend,
  realWorldSettings,
  spentByRun,
  spentThisMonth,
} from '../../store/spend-ledger.ts';
import { risky } from '../../tools/guards.ts';
import { findTool } from '../../tools/registry.ts';
import { asksForScreenAt } from '../../tools/sharing/batch-access.ts';
import { grantScreen } from '../../tools/sharing/screen-desk.ts';
import { joinNotes, showCard, tellModel } from '../channels.ts';
import { mayHaveGone } from '../finish/left-behind.ts';
import { type Flow, NEXT_TURN } from '../flow.ts';
import { covers, isGranted, mayDelete, mayWriteIn, shownOnCard, startsProgram } from '../grants.ts';
import { saveCheckpoint } from '../keeping.ts';
import { walletHasCard } from '../links.ts';
import { allowance, type RunSession } from '../session.ts';
import type { StepRefusal } from '../slots.ts';
import {
  asksForControl,
  callingRun,
  cardLanguageOf,
  changesOwnUnasked,
  keepsUnasked,
  languageOf,
} from '../standing.ts';
import { sendingSteps } from '../steps/batch.ts';
import type { Turn } from '../turn/turn.ts';
import { cardWords, isOnlyMessage, type ListedSteps } from './card-list.ts';
import { hearRemarks, takeRemarks } from './card-remarks.ts';
import { controlOf, secretsFilled } from './filled-fields.ts';
import { scriptsOf } from './own-scripts.ts';
import { readSteps } from './read-steps.ts';
import { withLabels, withLabelsLookedUp, withReadings } from './pressed-labels.ts';
import { takeSendEdit } from './send-edits.ts';

const log = logger('agent');

const WEB_ADDRESS = /https?:\/\/\S+/;
const APPROVAL_LIMITS = 'This approval does not cover other actions.';
const UNSEEN =
  'The page does not answer, so nobody can tell what this would press. It may be busy, or show a box that the user must answer. Wait a moment and read the page again.';
const PAGE_MAY_ASK =
  'Where the page asks once more whether to do just that, press yes without "confirm": the user is asked if there is more to it.';

/** The first steps of batches that asked for nothing. They run at once, on the page by which they were judged. */
const judgedJustNow = new WeakSet<ToolCall>();

/** Other tools have arguments of these names that mean something else. */
const pressOf = ({ tool, args }: ToolCall) => (factsOf(tool)?.pressed ? args : {});
const isUnseen = (step: ToolCall) => pressOf(step).unseen === true;
const whyGone = (step: ToolCall) => toText(pressOf(step).gone);

type Proposal = Pick<AgentAction, 'confirm' | 'steps'>;
type Question = Extract<TurnDecision, { kind: 'ask' }>;

const riskyIn =
  (run: RunSession): TurnFacts['risky'] =>
  (tool, args = {}) =>
    (risky(tool, args, mayWriteIn(run)) ||
      keepsUnasked(run, tool, args) ||
      changesOwnUnasked(run, tool, args)) &&
    !isGranted(run, { tool, args });

function factsAbout(run: RunSession): TurnFacts {
  return {
    ...run.policy,
    risky: riskyIn(run),
    mayDelete: (call) => mayDelete(run, call),
    realWorld: () => ({
      page: WEB_ADDRESS.exec(run.seen.page ?? '')?.[0] ?? null,
      settings: realWorldSettings(),
      spent: { task: spentByRun(run.task.id), month: spentThisMonth() },
      walletHasCard: walletHasCard.current?.(),
    }),
  };
}

const MAY_HAVE_GONE: StepPhrase = {
  text: 'An earlier try got no answer, so this may have gone through already. Look before you say yes.',
};

function noteApproval(run: RunSession, words: Said): void {
  run.steps.push({ tool: 'confirm', ...calledBy(words), ok: true, ms: 0 });
}

/** What the model says of its steps. The message that goes out stands on the card itself. */
function wordsOfAgent(
  { title, detail }: NonNullable<Proposal['confirm']>,
  send: SendPreview | null,
  listed: string,
): ConfirmCard['agent'] {
  const words = inPlainSight(detail);
  const written = (send ? besidePreview(words, { ...send, text: inPlainSight(send.text) }) : words).trim();
  const isShown = [send?.text ?? '', listed, title].some((text) =>
    collapseSpaces(text).includes(collapseSpaces(written)),
  );
  return { title: inPlainSight(title).trim(), detail: isShown ? '' : written };
}

/** The card itself says to whom the message goes. */
function isOnlyAddress(
  { title, detail }: NonNullable<ConfirmCard['agent']>,
  send: SendPreview | null,
): boolean {
  return detail === '' && Boolean(send?.to) && title.includes(send?.to ?? '');
}

/** Marked as its own, below what the program says. */
function sayAsAgent({ title, detail }: NonNullable<ConfirmCard['agent']>, language: UiLanguage): string {
  const words = [title, detail].filter(Boolean).join(/[.!?؟:]$/.test(title) ? ' ' : '. ');
  return words && upperFirst(sayStep({ text: 'the agent says: “{words}”', values: { words } }, language));
}

function cardFor(
  run: RunSession,
  { confirm, steps }: Proposal,
  { subject, gate }: Question,
  about: ListedSteps,
): ConfirmCard {
  const context = { words: [confirm?.title, confirm?.detail], page: run.seen.page };
  const message = sendPreviewFor(steps, { ...context, describe: (tool) => findTool(tool)?.summary });
  // What is typed into the form of some shop is no message, and would stand in place of the amount.
  const isShown = message && (!gate || message.appName) && isOnlyMessage(steps, message);
  const send = isShown ? message : null;
  // What the model has put into words is in the language of the card only.
  const [language, spokenIn] = [cardLanguageOf(run), languageOf(run)];
  const told = { ...about, first: subject.step, send };
  const { question, list } = cardWords(steps, language, told);
  const agent = confirm && wordsOfAgent(confirm, send, list);
  const title = upperFirst(sayStep(question, language));
  // Who reads what a press does also says what it costs, in whatever way the page writes that.
  const isPriced = (about.readings?.size ?? 0) > 0;
  const notes = (gate?.notes ?? []).filter((note) => note !== UNPRICED || !isPriced);
  const detail = joinNotes([
    agent && !isOnlyAddress(agent, send) && sayAsAgent(agent, language),
    notes.map((note) => sayStep(note, language)).join(' '),
    steps.some((step) => mayHaveGone(run, step)) && sayStep(MAY_HAVE_GONE, language),
  ]);
  return {
    id: randomUUID(),
    title,
    detail,
    ...(list && { list }),
    // The page has the Arabic names of settings, too.
    ...(language === 'ar' && { said: { title: question, detail: joined([detail]) } }),
    confirmLabel: send ? 'Send' : 'Allow',
    spoken: cardWords(steps, spokenIn, spokenIn === language ? told : { ...told, readings: undefined })
      .spoken,
    automatic: !confirm,
    ...(agent && { agent }),
    ...(!confirm && { stepsKey: hash('sha1', JSON.stringify(steps)) }),
    ...(send && { send }),
  };
}

/** Puts the text that came with the approval into its step. Null when the person had left it as it was. */
function applyEdit(
  run: RunSession,
  { send }: ConfirmCard,
  steps: readonly ToolCall[],
  text: string | null,
): string | null {
  if (!send || text === null || text === send.text || !applySendEdit(steps, send, text)) return null;
  noteApproval(run, said('you changed the message before it was sent'));
  return text;
}

/** Presses of what nothing names, in windows that the person has neither spoken of nor let the run click in yet. */
function unnamedPresses(run: RunSession, labelled: readonly ToolCall[]): ToolCall[] {
  return labelled.filter(
    ({ tool, args }) => factsOf(tool)?.sends === 'presses' && args.leave && !covers(run, 'window', args),
  );
}

const wordsIn = (text: unknown) =>
  toText(text)
    .toLowerCase()
    .match(/\p{L}+/gu) ?? [];

/** Whether it is still the same control, among mostly the same words: a page may show another question by now. */
function isSamePress(before: UnknownRecord, now: UnknownRecord): boolean {
  const known = new Set(wordsIn(before.beside));
  const around = wordsIn(now.beside);
  return (
    toText(before.label) === toText(now.label) &&
    toText(before.grants) === toText(now.grants) &&
    around.filter((word) => known.has(word)).length * 2 >= around.length
  );
}

/** What was asked about, and what the yes lets the run do again. */
function noteYes(
  run: RunSession,
  { confirm, steps }: Proposal,
  labelled: readonly ToolCall[],
  question: string,
): void {
  for (const { args } of unnamedPresses(run, labelled))
    run.grants.push({ from: 'card', window: ({ leave }) => leave === args.leave });
  for (const [at, call] of steps.entries()) {
    const { tool, args } = call;
    const changes = factsOf(tool)?.changes?.(args) ?? [];
    const shown = { press: labelled[at]?.args ?? {}, changes, question };
    run.grants.push({ from: 'card', step: (next) => next.args === args, shown });
    // A question in the model's words was about what the command does, such as telling somebody something.
    const key = !confirm && startsProgram(call) && repeatKey(args);
    if (key) run.grants.push({ from: 'card', until: 'others', command: (next) => repeatKey(next) === key });
  }
}

/** The conversation and the checkpoint record the question before it is shown, and the answer after. */
async function askPerson(
  run: RunSession,
  proposal: Proposal,
  labelled: readonly ToolCall[],
  question: Question,
): Promise<Approval> {
  // One card asks for both, the steps and the screen.
  const useScreen = asksForScreenAt(run.desk, labelled, run.tab.id);
  const clicksIn = [...new Set(unnamedPresses(run, labelled).map(({ args }) => toText(args.window)))];
  const scripts = scriptsOf(run);
  // What is typed into a form that pays is no message.
  const sendsMessage = !question.gate && sendPreviewFor(labelled) !== null;
  const readings = await readSteps(run, labelled, scripts, sendsMessage);
  const about = { useScreen, clicksIn, scripts, readings };
  const secrets = secretsFilled(proposal.steps, labelled);
  const card = cardWithTexts(
    cardFor(run, { ...proposal, steps: [...labelled] }, question, about),
    // The model may repeat them in its own words.
    (text) => withoutValues(text, secrets),
  );
  const { detail, list = '', agent: { title } = card } = card;
  // For a run that is resumed before there is an answer, which then takes its place.
  const waiting = run.turns.length;
  tellModel(
    run,
    `OBSERVATION: Waiting for the user's decision on this exact action: ${title}\n${[detail, list].filter(Boolean).join('\n')}\nNo decision has been recorded yet.`,
  );
  saveCheckpoint(run);

  hearRemarks(card.id);
  const tools = proposal.steps.map(({ tool }) => tool).join(', ') || 'no step';
  const approved = await showCard(run, card, `${tools} — ${question.why}, at the level ${run.policy.level}`);
  const { remarked, refusal } = takeRemarks(card.id);
  const sent = takeSendEdit(card.id);
  const edited = approved ? applyEdit(run, card, proposal.steps, sent) : null;
  run.turns.splice(waiting, 1);
  if (approved) {
    if (useScreen) grantScreen(run.desk);
    noteYes(run, proposal, labelled, [card.title, detail, list].join('\n'));
    const exactText = sent === null ? '' : ` The approved send text is exactly:\n${sent}`;
    tellModel(
      run,
      `OBSERVATION: The user approved this exact action: “${title}”${exactText} ${APPROVAL_LIMITS}${labelled.some(({ args }) => args.site) ? ` ${PAGE_MAY_ASK}` : ''}`,
    );
  } else if (remarked) {
    tellModel(
      run,
      `OBSERVATION: The user has not decided on this action: ${title}. They said something else, which follows. Nothing was done. If it changes what they want, change the action and ask for its approval. If it is a question, answer it in the detail of the card when you ask again. If it was not meant for you, ask again as before.`,
    );
  } else {
    tellModel(
      run,
      `OBSERVATION: The user declined this exact action: ${title}.${refusal && ` They said: “${refusal}”.`} Do not ask for approval for it again; use another safe approach or report that it was skipped.`,
    );
    run.declinedAfter = run.steps.length;
    Object.assign(run.thinking.signals, { declined: true, userDeclined: true });
  }
  saveCheckpoint(run);

  if (approved && question.gate) {
    noteRealWorldSpend(run.task.id, question.gate.amount);
    run.realWorldApproved.add(question.gate.kind);
  }
  return { approved, edited };
}

/**
 * Why a step would come to nothing also after a yes; and, the first time, which tool does the same without one. Notes
 * what its tool can tell of it besides.
 */
async function pointless(run: RunSession, { tool, args }: ToolCall): Promise<string | null> {
  const refusal =
    toolUnavailable(tool) ??
    (whyGone({ tool, args }) || null) ??
    missingText({ tool, args }) ??
    refusedAnyway(tool, args) ??
    (await factsOf(tool)?.refuses?.(withBoundTab(tool, args, run.tab)));
  if (refusal) return refusal;
  const settled = await factsOf(tool)?.settles?.(args, callingRun(run));
  if (settled?.refusal) return settled.refusal;
  Object.assign(args, settled?.fills);
  if (settled?.agreed) run.grants.push({ from: 'request', step: (call) => call.args === args });
  const twin = safeTwin({ tool, args });
  return twin && allowance(run, `told of another tool: ${toText(args.command)}`) ? twin : null;
}

/** Nobody is asked to allow what cannot be done, or what nobody can tell. */
async function decide(run: RunSession, proposal: Proposal): Promise<TurnDecision> {
  if (proposal.steps.some(isUnseen))
    return { kind: 'refuse', observation: `OBSERVATION: Not done. ${UNSEEN}` };
  const decision = decideTurn(proposal, factsAbout(run));
  if (decision.kind !== 'ask') return decision;
  for (const step of proposal.steps) {
    const reason = await pointless(run, step);
    if (reason) return { kind: 'refuse', observation: `OBSERVATION: Not done. ${reason}` };
  }
  return decideTurn(proposal, factsAbout(run));
}

/** By what its press was found to do. */
function noteSending(call: ToolCall, { tool, args }: ToolCall = call): void {
  const act = actOfStep(tool, args);
  if (act && act !== 'deletes') sendingSteps.add(call);
}

export interface Approval {
  approved: boolean;
  /** The message as the person rewrote it on the card. */
  edited?: string | null;
}

/** When the steps may not run, the model has been told why. */
export async function approve(run: RunSession, proposal: Proposal): Promise<Approval> {
  const looked = await withLabelsLookedUp(run, proposal.steps);
  const labelled = { ...proposal, steps: await withReadings(run, looked) };
  for (const [at, call] of proposal.steps.entries()) noteSending(call, labelled.steps[at]);
  // Whoever asks for something in a window has said that their screen may be used for it.
  if (
    labelled.steps.some((step) => asksForControl(run, { label: controlOf(run, step), ...step.args })) &&
    asksForScreenAt(run.desk, labelled.steps, run.tab.id)
  )
    grantScreen(run.desk);
  const decision = await decide(run, labelled);
  if (decision.kind === 'ask') return askPerson(run, proposal, labelled.steps, decision);
  if (decision.kind === 'refuse') {
    tellModel(run, decision.observation);
    return { approved: false };
  }
  if (decision.record) {
    noteApproval(run, decision.record);
    const { approval } = run.task;
    log.info(
      `${fillPlaceholders(decision.record)} (${approval ? `this task's approval level, ${approval}` : "the user's setting"})`,
    );
  }
  const [first] = proposal.steps;
  if (first && !labelled.steps.some(whyGone)) judgedJustNow.add(first);
  return { approved: true };
}

/**
 * An earlier step of the batch, or the page itself, may have put another button in the place of the one that was judged.
 * So each press is judged again when its turn comes, and one that nobody was asked about is not made.
 */
export async function unaskedPress(run: RunSession, call: ToolCall): Promise<StepRefusal | null> {
  if (judgedJustNow.has(call)) return null;
  const [step = call] = await withLabelsLookedUp(run, [call]);
  const [label, chat] = [toText(step.args.label), toText(step.args.chat)];
  if (isUnseen(step)) {
    return {
      code: 'PAGE_SILENT',
      text: `FAILED [PAGE_SILENT]: ${UNSEEN}`,
      error: 'The page did not answer, so nothing was pressed.',
    };
  }
  const gone = whyGone(step);
  if (gone) return { code: 'STALE_REF', text: `FAILED [STALE_REF]: ${gone}`, error: gone };
  const isRisky = actOfStep(step.tool, step.args) !== null;
  const approved = shownOnCard(run, call)?.press;
  const approvedChat = toText(approved?.chat);
  if (isRisky && chat && approvedChat && chat !== approvedChat) {
    return {
      code: 'OTHER_CHAT',
      text: `FAILED [OTHER_CHAT]: the user agreed to a message for "${approvedChat}", and the chat that is open now is "${chat}". Nothing was sent. Open the right one, and ask again.`,
      error: `Another chat was open than the one you agreed to: "${chat}". Nothing was sent.`,
    };
  }
  if (approved && isSamePress(approved, step.args)) return null;
  const steps = await withReadings(run, [step]);
  noteSending(call, steps[0]);
  if ((await decide(run, { confirm: null, steps })).kind === 'run') return null;
  return {
    code: 'NOT_ASKED',
    text: `FAILED [NOT_ASKED]: this ${label ? `would press "${label}"` : 'now needs a yes'}, which the user has not been asked about. Nothing was done. Send the step again as the first of its reply, and the user is asked.`,
    error: label ? `It would have pressed "${label}" without asking; not run.` : 'Not asked about; not run.',
  };
}

/** It deletes something for good, or others would hear of it. */
function cannotBeTakenBack({ tool, args }: ToolCall): boolean {
  const { sends, changes } = factsOf(tool) ?? {};
  const known = changes?.(args) ?? [];
  const deletes = known.length > 0 ? known.some(({ permanent }) => permanent) : deletesSomething(tool, args);
  const act = actOfStep(tool, args);
  return typeof sends === 'object' || deletes || (act !== null && act !== UNREAD);
}

/** What cannot be taken back is thought through once before the person is asked about it, whoever asks for the yes. */
export function thinkBeforeCard(run: RunSession, { action }: Turn): Flow {
  const { thinking, policy } = run;
  const canThink = thinking.mode === 'smart' && !thinking.thought && !hasThoughtEnough(thinking.spent);
  if (!canThink || !approvalRules(policy.level).cards) return null;
  const steps = withLabels(run, action.steps);
  const final = steps.find(cannotBeTakenBack);
  if (!final || !approvalSubject({ confirm: action.confirm, steps }, policy, riskyIn(run))) return null;
  if (!allowance(run, signatureOf('confirm', final))) return null;
  log.info('that plan is irreversible — asking again with reasoning on before showing it');
  thinking.signals.proposedRisky = true;
  run.turns.pop();
  return NEXT_TURN;
}

export async function approveSteps(run: RunSession, turn: Turn): Promise<Flow> {
  const { approved, edited } = await approve(run, turn.action);
  if (edited) {
    turn.notes.sendEdit = `NOTE: the user changed the message on the card before it was sent. What was sent is exactly:\n${edited}`;
  }
  // A question without steps has had its answer.
  return approved && turn.action.steps.length > 0 ? null : NEXT_TURN;
}
