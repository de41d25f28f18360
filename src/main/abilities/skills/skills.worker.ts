// Reads skill packages and long texts for the main process: one can unpack to far more than it holds.
import { buildSkill, type SkillInput, type UserSkill } from '../../../shared/agent/skills/user-skill.ts';
import { serveWorker } from '../../core/workers/serve.ts';
import { readSkillPackage, readSkillText } from './import/read-skill.ts';

interface BuildRequest {
  input: SkillInput;
  taken: string[];
  existing: UserSkill | null;
}

/** A body that needed no change is not sent back, as it can be megabytes. */
function build({ input, taken, existing }: BuildRequest) {
  const result = buildSkill(input, new Set(taken), Date.now(), existing);
  if (!result.ok) return result;
  const { body, ...skill } = result.skill;
  return { ok: true as const, skill, changedBody: body === input.body ? undefined : body };
}

const api = {
  ready: (_: undefined) => true as const,
  readSkillPackage,
  readSkillText,
  build,
};

export type SkillsApi = typeof api;

serveWorker(api);
