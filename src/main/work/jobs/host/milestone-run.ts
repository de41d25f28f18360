// A milestone as a quiet run of the agent. Its cards go through the job's gate, and its goal gives the evidence.
import { type ConfirmCard, wholeDetail } from '../../../../shared/agent/confirm-card.ts';
import { putsOff, spokenAnswer } from '../../../../shared/agent/spoken/answers.ts';
import { ONLY_SETTINGS } from '../../../../shared/agent/safety/run-bounds.ts';
import type { RunRecord } from '../../../../shared/agent/run-record.ts';
import type { AgentRun } from '../../../../shared/agent/run.ts';
import { ALL_APPROVALS } from '../../../../shared/jobs/views.ts';
import { isDemoTask } from '../../../../shared/onboarding/demo-jobs.ts';
import { awakeMs } from '../../../core/machine/awake.ts';
import { KEEP_GOING_LABEL } from '../../../agent/loop/turn/answer-limit.ts';
import type { RunGoal } from '../../../agent/reasoning/goal/goal.ts';
import { messageRun } from '../../../agent/runs/desk/messages.ts';
import type { JobRunHooks } from '../../../agent/runs/request.ts';
import { startRun } from '../../../agent/runs/start/start-run.ts';
import { MAYBE_DONE_CODE } from '../../../agent/tools/failure.ts';
import { asksForScreen } from '../../../agent/tools/sharing/screen-desk.ts';
import type { JobEngine } from '../engine/engine.ts';
import { type MilestoneRequest, type MilestoneResult, notStarted } from '../engine/ports.ts';
import type { Action } from '../record/actions.ts';
import { answersTo, openApprovals, openQuestions } from '../record/model.ts';
import { linksIn } from '../record/text.ts';
import { answerToAll } from './phrases.ts';

const GATE_SHUT = 'the run did not start — Dorvane is not signed in, or the agent is off';

export interface RunSurroundings {
  engine: JobEngine;
  /** The automation that started the job. */
  automation: (NonNullable<AgentRun['automation']> & { writes: readonly string[] }) | undefined;
  /** Like the engine's, and also wakes what waits for that answer. */
  answer(questionId: string, text: string): boolean;
}

/** A card's own words may say neither who gets a message nor what is in it, and would be the same for all. */
function actionOn(card: ConfirmCard): Action {
  const { send, stepsKey, agent, list: listed = '' } = card;
  const detail = wholeDetail({ send, detail: agent?.detail ?? card.detail });
  const action = {
    title: agent?.title ?? card.title,
    detail,
    listed,
    ...(agent && { shown: { title: card.title, detail: wholeDetail({ send, detail: card.detail }) } }),
  };
  return send
    ? { ...action, to: [send.to, send.toDetail].filter(Boolean).join(' ') }
    : { ...action, stepsKey };
}

/** Puts the run's cards to the gate, and tells the gate what came of each approval. */
function gateHooks(
  { runId, gate }: MilestoneRequest,
  onWaited: (ms: number) => void,
): Pick<JobRunHooks, 'requestConfirm' | 'onView'> {
  let stepCount = 0;
  /** How many steps the run had taken at its latest approval. */
  let settleMark: number | null = null;
  return {
    async requestConfirm(card) {
      // The job has a budget of its own, so a run that reaches a limit ends there.
      if (card.confirmLabel === KEEP_GOING_LABEL && !card.automatic) return false;
      const askedAt = awakeMs();
      const isForScreen = asksForScreen(card);
      const { approved, note } = await (isForScreen ? gate.permit(card) : gate.request(actionOn(card)));
      onWaited(awakeMs() - askedAt);
      if (isForScreen) return approved;
      if (note) messageRun(runId, note);
      if (approved) settleMark = stepCount;
      return approved;
    },
    onView({ steps }) {
      stepCount = steps.length;
      const next = settleMark !== null && steps.slice(settleMark).find(({ tool }) => tool !== 'confirm');
      if (!next) return;
      settleMark = null;
      if (next.errorCode === MAYBE_DONE_CODE) gate.settled(null);
      else gate.settled({ ok: next.ok, ref: linksIn(next.summary)[0] ?? next.summary });
    },
  };
}

/** Hands the job what the person answers on the run's card. */
function answerHooks(
  { jobId, milestoneId }: MilestoneRequest,
  surroundings: RunSurroundings,
): Partial<JobRunHooks> {
  const { engine } = surroundings;
  return {
    onCardAnswer: (_card, approved) => void engine.answerApproval(jobId, milestoneId, approved),
    onCardWithdrawn: () => void engine.withdrawApproval(jobId, milestoneId),
    onQuestionAnswered(text) {
      const record = engine.get(jobId);
      const open = record ? openQuestions(record) : [];
      const question = open.find((asked) => asked.kind === 'question' && asked.milestoneId === milestoneId);
      if (question) surroundings.answer(question.id, text);
    },
    onSpokenWhileConfirming(text) {
      const record = engine.get(jobId);
      const waiting = record ? openApprovals(record) : [];
      const toAll = answerToAll(text, waiting.length);
      if (toAll) return engine.answer(jobId, ALL_APPROVALS, toAll);
      const question = waiting.find((asked) => asked.milestoneId === milestoneId);
      const answer = spokenAnswer(text, question?.text);
      if ((answer !== 'yes' && answer !== 'no') || putsOff(text)) return false;
      return engine.answerApproval(jobId, milestoneId, answer === 'yes');
    },
  };
}

/** While the person is asked, the job does not work. */
function resultOf(record: RunRecord, goal: RunGoal | undefined, waitedMs: number): MilestoneResult {
  const { outcome, ok, result, usage, modelAway } = record;
  const ms = record.ms - waitedMs;
  const evidence = (goal?.evidence ?? []).flatMap(({ proves, needle, source, claim }) =>
    proves && source !== 'model' ? [{ proves, ...(needle && { needle }), source, claim }] : [],
  );
  const artifacts = (goal?.artifacts ?? [])
    .filter(({ status }) => status !== 'FAILED')
    .map(({ path }) => path);
  const costUsd = usage.dollars ?? 0;
  return {
    started: true,
    outcome,
    ok,
    result,
    evidence,
    artifacts,
    costUsd,
    ms,
    error: ok ? '' : result,
    modelAway,
  };
}

export async function runMilestone(
  request: MilestoneRequest,
  surroundings: RunSurroundings,
): Promise<MilestoneResult> {
  const { engine, automation } = surroundings;
  if (isDemoTask(engine.get(request.jobId)?.job.sentence ?? ''))
    return notStarted('an onboarding demo only runs from its own button', 'stopped');

  const record = engine.get(request.jobId);
  const { bounds = ONLY_SETTINGS, sentence = '', createdAt, milestones = [] } = record?.job ?? {};
  const isLast = milestones.every(({ id, status }) => id === request.milestoneId || status === 'proved');
  const seen: { goal?: RunGoal; record?: RunRecord | null; error?: string } = {};
  let waitedMs = 0;
  await startRun(request.briefing.text, bounds, {
    job: {
      id: request.runId,
      label: request.label,
      about: request.about,
      sentence,
      isPartOfMore: !isLast || automation !== undefined,
      earlierRuns: record?.log.flatMap((entry) => (entry.kind === 'run' ? entry.runId : [])),
      answers: record ? answersTo(record, request.milestoneId) : [],
      quiet: true,
      criteria: request.criteria,
      since: createdAt,
      automation: automation && { id: automation.id, when: automation.when },
      mayWrite: automation?.writes,
      ...gateHooks(request, (ms) => void (waitedMs += ms)),
      ...answerHooks(request, surroundings),
      onGoal: (goal) => void (seen.goal = goal),
      onFinished: (record, error) => void Object.assign(seen, { record, error }),
    },
  });
  return seen.record ? resultOf(seen.record, seen.goal, waitedMs) : notStarted(seen.error || GATE_SHUT);
}
