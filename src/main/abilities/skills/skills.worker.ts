// Reads skill packages and long texts for the main process: one can unpack to far more than it holds.
import { buildSkill, type SkillInput, type UserSkill } from '../../../shared/agent/skills/user-skill.ts';
import { serveWorker } from '../../core/workers/serve.ts';
import { readSkillPackage, readSkillText } from './import/read-skill.ts';

const api = {
  ready: (_: undefined) => true as const,
  readSkillPackage,
  readSkillText,
  build: ({ input, taken, existing }: { input: SkillInput; taken: string[]; existing: UserSkill | null }) =>
    buildSkill(input, new Set(taken), Date.now(), existing),
};

export type SkillsApi = typeof api;

serveWorker(api);
