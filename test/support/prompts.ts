// The prompt texts that ship, for tests that check what a feature refers to.
import { join } from 'node:path';
import { loadPrompts } from '../../server/models/prompt-library.ts';
import { loadSkills } from '../../server/skills/skill-library.ts';
import { lazy } from '../../src/shared/basics/lazy.ts';

const PROMPTS_FOLDER = join(import.meta.dirname, '../../server/prompts');

const SKILLS_FOLDER = join(import.meta.dirname, '../../server/skills/library');

export const shippedSkills = lazy(() => loadSkills(SKILLS_FOLDER));

/** Text by reference, written key@version. */
export const shippedPrompts = lazy(() => loadPrompts(PROMPTS_FOLDER));
