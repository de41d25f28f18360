// Weighs a goal's evidence against its conditions. Only what the program observed counts, never the model's word.
import { GOAL_PHASES, type CriterionProof } from '../../../../shared/agent/proof.ts';
import { filesWanted, isWantedFile } from './file-match.ts';
import type { GoalCriterion, GoalEvidence, RunGoal } from './goal.ts';

export interface GoalVerdict {
  status: 'COMPLETE' | 'NOT_COMPLETE' | 'BLOCKED';
  /** The conditions that stand in the way. */
  missing: string[];
  /** The open conditions that only the model can judge. */
  unverifiable: string[];
}

export interface Objectives {
  current: string;
  remaining: string[];
  /** What nothing here can prove. */
  toJudge: string[];
  /** Each met condition, with the claim of the evidence that met it. */
  done: { text: string; evidence: string; isUnderWay: boolean }[];
}

export interface GoalScore {
  met: number;
  total: number;
  evidence: number;
  artifacts: number;
  refusals: number;
}

const observed = (goal: RunGoal) => goal.evidence.filter(({ source }) => source !== 'model');
const textsOf = (criteria: GoalCriterion[]) => criteria.map(({ text }) => text);

export function criteriaWith(goal: RunGoal, status: GoalCriterion['status']): GoalCriterion[] {
  return goal.criteria.filter((criterion) => criterion.status === status);
}

/** The open conditions in the order of the work. */
export function openCriteria(goal: RunGoal): GoalCriterion[] {
  return criteriaWith(goal, 'open').sort(
    (first, second) => GOAL_PHASES.indexOf(first.phase) - GOAL_PHASES.indexOf(second.phase),
  );
}

function satisfies(evidence: GoalEvidence, { kind, needle }: CriterionProof, condition: string): boolean {
  if (evidence.proves !== kind) return false;
  if (kind === 'file') return !evidence.needle || isWantedFile(condition, evidence.needle);
  if (kind !== 'text' && kind !== 'value') return true;
  return needle ? evidence.needle === needle.toLowerCase() : kind === 'value';
}

/** Marks the open conditions that the evidence now meets, and gives them. */
export function settle(goal: RunGoal): GoalCriterion[] {
  const evidence = observed(goal);
  const met: GoalCriterion[] = [];
  for (const criterion of criteriaWith(goal, 'open')) {
    const { proof, text } = criterion;
    if (!proof) continue;
    const wanted = proof.kind === 'file' ? filesWanted(text) : [text];
    const found = wanted.flatMap((each) => evidence.find((item) => satisfies(item, proof, each)) ?? []);
    if (found.length < wanted.length) continue;
    criterion.status = 'met';
    criterion.metBy = found.map(({ id }) => id);
    met.push(criterion);
  }
  return met;
}

export function verifyGoal(goal: RunGoal): GoalVerdict {
  const open = openCriteria(goal);
  const unprovable = open.filter(({ proof }) => !proof);
  const verdict = (status: GoalVerdict['status'], missing: GoalCriterion[]): GoalVerdict => ({
    status,
    missing: textsOf(missing),
    unverifiable: textsOf(unprovable),
  });

  const unproved = open.filter(({ proof }) => proof);
  if (unproved.length > 0) return verdict('NOT_COMPLETE', unproved);
  const blocked = criteriaWith(goal, 'blocked');
  if (blocked.length > 0) return verdict('BLOCKED', blocked);
  // Something that the user asked for is not taken on trust from a run in which nothing at all was seen to happen.
  const nothingSeen = observed(goal).length === 0 && criteriaWith(goal, 'met').length === 0;
  const asked = unprovable.filter(({ origin }) => origin === 'request');
  return nothingSeen && asked.length > 0 ? verdict('NOT_COMPLETE', asked) : verdict('COMPLETE', []);
}

/** For what was never asked of the run. It counts neither as missing nor as checked. */
export function leaveOutRemaining(goal: RunGoal): GoalCriterion[] {
  const left = criteriaWith(goal, 'open').filter(({ proof }) => proof);
  goal.criteria = goal.criteria.filter((criterion) => !left.includes(criterion));
  return left;
}

/** Gives up on every open condition that could have been proved. */
export function blockRemaining(goal: RunGoal, note: string): void {
  for (const criterion of criteriaWith(goal, 'open').filter(({ proof }) => proof)) {
    criterion.status = 'blocked';
    criterion.note = note;
  }
}

/** Whether nothing is left open but what a pattern may have misread. */
export function leavesOnlyDoubted(goal: RunGoal): boolean {
  const open = openCriteria(goal).filter(({ proof }) => proof);
  return open.length > 0 && open.every(({ doubted }) => doubted);
}

/** Without those in doubt: told that "it was sent to Sam" is still to do, a model writes to him besides to Sara. */
export function objectives(goal: RunGoal): Objectives {
  const told = openCriteria(goal).filter(({ doubted }) => !doubted);
  const [current = '', ...remaining] = textsOf(told.filter(({ proof }) => proof));
  const toJudge = textsOf(told.filter(({ proof }) => !proof));
  const met = criteriaWith(goal, 'met').filter(({ doubted }) => !doubted);
  const done = met.map(({ text, metBy }) => {
    const { claim = '', isUnderWay = false } = goal.evidence.find(({ id }) => metBy.includes(id)) ?? {};
    return { text, evidence: claim, isUnderWay };
  });
  return { current, remaining, toJudge, done };
}

/** The first open condition, or the empty text. */
export function currentObjective(goal: RunGoal): string {
  return openCriteria(goal)[0]?.text ?? '';
}

export function scoreGoal(goal: RunGoal): GoalScore {
  const met = criteriaWith(goal, 'met').length;
  const total = goal.criteria.length;
  return {
    met,
    total,
    evidence: observed(goal).length,
    artifacts: goal.artifacts.length,
    refusals: goal.doneRefusals,
  };
}
