// What is kept of a run once it has ended: its recipe at once, then perhaps a skill, and a proposal to the service.
import { shortId } from '../../../agent/loop/channels.ts';
import type { EndedRun } from '../../../agent/runs/slots.ts';
import { inQuotes, logger } from '../../../core/log/logger.ts';
import { conclusionsOfRun } from '../learning/conclusions.ts';
import { learnSkill, userSkillFits } from '../learning/learned-skills.ts';
import { type Lesson, takeLesson } from '../learning/lessons.ts';
import { proposalFrom, proposeSkill } from '../learning/proposal.ts';
import { isSettled } from '../learning/settled.ts';
import { draftSkill } from '../learning/skill-draft.ts';
import { recipeCovers, recordRecipe } from '../recipes/book.ts';

const log = logger('learned');

/** Found before the run's own recipe was in the book, for the step that learns. */
const findings = new WeakMap<EndedRun, { lesson: Lesson | null; covered: boolean }>();

export function keepRecipe(run: EndedRun): void {
  const { record } = run;
  const lesson = takeLesson(record.id);
  findings.set(run, { lesson, covered: Boolean(record.skillPin) || recipeCovers(record.task) });
  recordRecipe(record, lesson);
}

export async function learnFromEndedRun(run: EndedRun): Promise<void> {
  const { record, request } = run;
  const { lesson = null, covered: known = false } = findings.get(run) ?? {};
  const covered = known || (await userSkillFits(record.task));
  const conclusions = conclusionsOfRun(record.id);
  const drafted = draftSkill(record, lesson, { covered, conclusions });
  // "Take it out of the other one" says nothing on another day.
  const standsAlone = !request.follows || request.follows.asked === true;
  const draft = drafted && standsAlone && !isSettled(record) ? drafted : null;
  const stored = draft && (await learnSkill(draft));
  if (stored) {
    const what = stored.created ? 'a new skill' : `skill v${stored.version}`;
    log.info(`${what} from run ${shortId(record.id)}: ${inQuotes(stored.skill.title)}`);
  }
  const proposal = proposalFrom(record, lesson, {
    conclusions,
    skillPin: record.skillPin,
    newProcedure: !covered && draft !== null,
  });
  if (proposal) proposeSkill(proposal);
}
