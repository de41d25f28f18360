// The agent's research tools. They only look, and send nothing but what they ask about.
import { onAddress, quoting } from '../../../shared/agent/step-words.ts';
import { ONLY_READS } from '../../agent/reasoning/goal/coverage.ts';
import { KEEPS_TO_ITSELF, type Tool } from '../../agent/tools/tool.ts';
import { serverPrompt } from '../../core/routes/server-prompts.ts';
import { usernameCheck } from './handles/username-check.ts';
import { archive } from './records/archive.ts';
import { domainLookup } from './records/domain-lookup.ts';
import { webSearch } from './search/web-search.ts';

const LOOKS = {
  ...KEEPS_TO_ITSELF,
  answers: 'content',
  actionClass: 'read',
  verifier: ONLY_READS,
  paths: 'none',
} as const satisfies Partial<Tool>;

/** By plain requests, without a browser. */
const LOOKS_UP_RECORDS = { ...LOOKS, lane: 'no-screen-in-background' } as const;

export const webSearchTool: Tool = {
  name: 'web.search',
  summary: serverPrompt('tool.web.search', 2),
  args: '{ "query": "masterclass in brand strategy for a creative strategist moving into consulting" } — or exact: { "query": "\\"Full Name\\" -jobs", "exact": true, "site"?: "linkedin.com", "after"?: "2023-01-01", "before"?: "2024-06-30", "lang"?: "ar", "page"?: 2 }',
  step: quoting('search the web for "{name}"', 'search the web', 'query'),
  counts: 'searches',
  ...LOOKS,
  lane: 'quiet-browser',
  app: 'browser',
  run: webSearch,
};

export const investigateToolSpecs: readonly Tool[] = [
  {
    name: 'web.archive',
    summary: serverPrompt('tool.web.archive', 1),
    args: '{ "url": "example.com/about", "date"?: "2019-06-01" }',
    step: onAddress('look up the past of {name}'),
    words: 'read',
    counts: 'pagesRead',
    ...LOOKS_UP_RECORDS,
    app: 'browser',
    run: archive,
  },
  {
    name: 'domain.lookup',
    summary: serverPrompt('tool.domain.lookup', 1),
    args: '{ "domain": "example.com" }',
    step: onAddress('look up the domain {name}', 'domain'),
    ...LOOKS_UP_RECORDS,
    run: domainLookup,
  },
  {
    name: 'username.check',
    summary: serverPrompt('tool.username.check', 1),
    args: '{ "username": "jane_doe99", "sites"?: ["tiktok", "telegram"] }',
    step: quoting('look for profiles named "{name}"', 'look for profiles', 'username'),
    counts: null,
    ...LOOKS_UP_RECORDS,
    run: usernameCheck,
  },
];
