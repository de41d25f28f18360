// The agent's research tools. They only look, and send nothing but what they ask about.
import { ONLY_READS } from '../../agent/reasoning/goal/coverage.ts';
import { KEEPS_TO_ITSELF, type Tool } from '../../agent/tools/tool.ts';
import { serverPrompt } from '../../core/routes/server-prompts.ts';
import { webSearch } from './search/web-search.ts';

const LOOKS = {
  ...KEEPS_TO_ITSELF,
  actionClass: 'read',
  verifier: ONLY_READS,
  paths: 'none',
} as const satisfies Partial<Tool>;

export const researchTools: readonly Tool[] = [
  {
    name: 'web.search',
    summary: serverPrompt('tool.web.search', 2),
    args: '{ "query": "masterclass in brand strategy for a creative strategist moving into consulting" } — or exact: { "query": "\\"Full Name\\" -jobs", "exact": true, "site"?: "linkedin.com", "after"?: "2023-01-01", "before"?: "2024-06-30", "lang"?: "ar", "page"?: 2 }',
    ...LOOKS,
    lane: 'quiet-browser',
    app: 'browser',
    run: webSearch,
  },
];
