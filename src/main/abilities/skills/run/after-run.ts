// What is kept of a run once it has ended: its recipe at once, then perhaps a skill, and a proposal to the service.
import { shortId } from '../../../agent/loop/channels.ts';
import type { EndedRun } from '../../../agent/runs/slots.ts';
import { listRuns } from '../../../agent/store/runs.ts';
import { inQuotes, logger } from '../../../core/log/logger.ts';
import { conclusionsOfRun } from '../learning/conclusions.ts';
import { learnSkill, userSkillFits } from '../learning/learned-skills.ts';
import { proposalFrom, proposeSkill } from '../learning/proposal.ts';
import { draftSkill } from '../learning/skill-draft.ts';
import { recordRecipe } from '../recipes/book.ts';
import { isSameTask } from '../recipes/scoring.ts';
import { howToOf } from './looked-up.ts';

const log = logger('learned');

/** "Take it out of the other one" says nothing on another day, nor in another conversation. */
const standsAlone = ({ follows }: EndedRun['request']) => !follows || follows.asked === true;

export function keepRecipe({ record, request }: EndedRun): void {
  if (standsAlone(request)) recordRecipe(record, howToOf(record.id));
}

/** Most errands never come again, and nobody can tell beforehand which do. */
const hasComeBefore = ({ id, task }: EndedRun['record']) =>
  listRuns().some((run) => run.id !== id && run.ok && isSameTask(run.task, task));

export async function learnFromEndedRun({ record, request }: EndedRun): Promise<void> {
  const covered = Boolean(record.skillPin) || (await userSkillFits(record.task));
  const conclusions = conclusionsOfRun(record.id);
  const drafted = draftSkill(record, { covered, conclusions });
  const draft = drafted && standsAlone(request) && hasComeBefore(record) ? drafted : null;
  const stored = draft && (await learnSkill(draft));
  if (stored) {
    const what = stored.created ? 'a new skill' : `skill v${stored.version}`;
    log.info(`${what} from run ${shortId(record.id)}: ${inQuotes(stored.skill.title)}`);
  }
  const proposal = proposalFrom(record, {
    conclusions,
    skillPin: record.skillPin,
    newProcedure: !covered && draft !== null,
  });
  if (proposal) proposeSkill(proposal);
}
