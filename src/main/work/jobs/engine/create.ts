// From a plan to a job's record, and from a replan to its milestone.
import type { CriterionProof } from '../../../../shared/agent/proof.ts';
import { said } from '../../../../shared/language/said.ts';
import type { CriterionOrigin } from '../../../agent/reasoning/goal/goal.ts';
import type { JobPlan, PlannedMilestone, Replan } from '../planning/plan.ts';
import { type JobCriterion, type JobHead, type Milestone, newMilestone } from '../record/model.ts';
import { INSTRUCTION_CHARS, normalise, oneLine } from '../record/text.ts';
import type { EnginePorts } from './ports.ts';

const TEXT_CHARS = 240;
const REPLANNED_CRITERIA = 6;

interface Wanted {
  text: string;
  proof?: CriterionProof | null;
  origin?: CriterionOrigin;
}

/** Numbers the conditions, leaving out the empty and the repeated ones. */
function criteriaList(prefix: string, wanted: readonly Wanted[], ports: EnginePorts): JobCriterion[] {
  const list: JobCriterion[] = [];
  for (const { text: given, proof, origin = 'model' } of wanted) {
    const text = oneLine(given, TEXT_CHARS);
    if (!text || list.some((known) => normalise(known.text) === normalise(text))) continue;
    const id = `${prefix}${list.length + 1}`;
    list.push({ id, text, proof: proof ?? ports.proofFor?.(text) ?? null, origin, status: 'open' });
  }
  return list;
}

const written = (texts: readonly string[]): Wanted[] => texts.map((text) => ({ text }));

function milestoneFrom(planned: PlannedMilestone, position: number, ports: EnginePorts): Milestone {
  const id = `m${position}`;
  const implied = ports.criteriaFor?.(planned.title) ?? [];
  return {
    ...newMilestone(id, oneLine(planned.title, INSTRUCTION_CHARS)),
    criteria: criteriaList(`${id}c`, [...implied, ...written(planned.criteria)], ports),
    dependsOn: planned.dependsOn
      .filter((earlier) => Number.isInteger(earlier) && earlier >= 1 && earlier < position)
      .map((earlier) => `m${earlier}`),
    waitFor: planned.waitFor,
  };
}

export function plannedHead(
  id: string,
  words: string,
  plan: JobPlan,
  ports: EnginePorts,
): Omit<JobHead, 'bounds'> {
  const sentence = words.replace(/\r\n?/g, '\n');
  const asked = (ports.criteriaFor?.(sentence) ?? []).map((found): Wanted => ({
    ...found,
    origin: 'request',
  }));
  const now = ports.now();
  return {
    id,
    sentence,
    createdAt: now,
    updatedAt: now,
    status: 'working',
    statusLine: said('Planned. Starting the first milestone.'),
    criteria: criteriaList('c', [...asked, ...written(plan.criteria)], ports),
    milestones: plan.milestones.map((planned, index) => milestoneFrom(planned, index + 1, ports)),
    budget: { ...plan.budget },
    allowance: { ...plan.budget },
    spent: { workingMs: 0, costUsd: 0, externalActions: 0 },
    pausedFor: null,
    resumes: 0,
    checkpointAt: null,
  };
}

/** The conditions that can be proved stay, so that a replan cannot talk its way out of them. */
export function applyReplan(milestone: Milestone, { title, criteria }: Replan, ports: EnginePorts): void {
  const kept = milestone.criteria.filter(({ proof }) => proof);
  const added = written(criteria.slice(0, REPLANNED_CRITERIA));
  milestone.title = oneLine(title, INSTRUCTION_CHARS);
  milestone.criteria = criteriaList(`${milestone.id}c`, [...kept, ...added], ports);
}
