// Tells the product's service what a proved run has to teach. Its people decide what becomes of it.
import type { RunRecord } from '../../../../shared/agent/run-record.ts';
import type { RecipeFix } from '../../../../shared/agent/skills/recipe.ts';
import { skillIdsOf } from '../../../../shared/agent/skills/ledger.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { shortId } from '../../../agent/loop/channels.ts';
import { call } from '../../../core/account/api-call.ts';
import { hasAgreed } from '../../../core/account/credentials.ts';
import { logger } from '../../../core/log/logger.ts';
import { jsonRequest } from '../../../core/net/answers.ts';
import { FIXES_KEPT, fixesFromSteps, problemKey, problemWords } from './problems.ts';
import { shareable } from './shareable.ts';
import { toldSteps } from './skill-draft.ts';

const log = logger('learn');

const TIMEOUT_MS = 10_000;
const MAX_SKILLS = 4;
const LIMITS = { task: 300, problem: 120, fix: 200 };
/** The service wants the fields. */
const NOT_LOOKED_UP = { app: '', query: '', howTo: '' };

export interface SkillProposal {
  runId: string;
  task: string;
  /** Of what was looked up: the program, the question and the answer. */
  app: string;
  query: string;
  howTo: string;
  steps: string[];
  fixes: { problem: string; fix: string }[];
  /** The ids of those that the run was given. */
  skills?: string[];
  newProcedure?: true;
}

export function proposalFrom(
  run: Pick<RunRecord, 'id' | 'task' | 'outcome' | 'steps'>,
  facts: { conclusions: readonly RecipeFix[]; skillPin?: string; newProcedure?: boolean },
): SkillProposal | null {
  const { conclusions, skillPin, newProcedure } = facts;
  const steps = toldSteps(run.steps).map((step) => shareable(step));
  const concluded = conclusions.flatMap((known) => {
    // Its own words keep what the failure quoted, which is not for others to read.
    const failure = run.steps.find(({ error }) => error && problemWords(error) === known.problem);
    return failure ? [{ ...known, problem: problemKey(failure.error) }] : [];
  });
  const fixes = [...fixesFromSteps(run.steps), ...concluded].slice(0, FIXES_KEPT);
  const teaches = fixes.length > 0 || newProcedure === true;
  if (run.outcome !== 'done' || !teaches || steps.length === 0) return null;
  return {
    runId: run.id,
    task: shareable(run.task, LIMITS.task),
    ...NOT_LOOKED_UP,
    steps,
    fixes: fixes.map(({ problem, fix }) => ({
      problem: shareable(problem, LIMITS.problem),
      fix: shareable(fix, LIMITS.fix),
    })),
    ...(skillPin && { skills: skillIdsOf(skillPin).slice(0, MAX_SKILLS) }),
    ...(newProcedure && { newProcedure }),
  };
}

/** Not waited for. */
export function proposeSkill(proposal: SkillProposal): void {
  if (!hasAgreed()) return;
  call('/api/skills/propose', jsonRequest(proposal), TIMEOUT_MS).then(
    ({ status }) => log.info(`proposed what run ${shortId(proposal.runId)} learned (${status})`),
    (error: unknown) => log.warn(`could not propose: ${errorMessage(error)}`),
  );
}
