// The agent's tools for the memory: saving and finding facts, and telling the user's lives apart.
import { noting } from '../../../shared/agent/step-words.ts';
import { clamp } from '../../../shared/basics/numbers.ts';
import { asList, type UnknownRecord } from '../../../shared/basics/records.ts';
import { MEMORY_CATEGORIES } from '../../../shared/memory/categories.ts';
import { serverPrompt } from '../../core/routes/server-prompts.ts';
import { isIncognito } from '../../core/store/incognito.ts';
import { saysWhomOrHowToPay } from '../safety/kept-words.ts';
import { ONLY_READS, unverified } from '../reasoning/goal/coverage.ts';

import { num, str } from '../tools/arguments.ts';
import { failed, succeeded } from '../tools/failure.ts';
import { KEEPS_TO_ITSELF, type Tool, type ToolContext, type ToolResult } from '../tools/tool.ts';
import { INCOGNITO_REFUSAL } from './read-only.ts';
import { isMemoryCategory } from './sections/records.ts';
import { addVenture, lifeContexts, moveSectionToLife, pinLife, runContextName } from './service/lives.ts';
import { searchMemory } from './service/recall.ts';
import { saveMemory } from './service/save.ts';
import { factSaved } from './slots.ts';

const TOKENS_PER_HIT = 200;
const HITS = { min: 1, normal: 5, max: 20 };
const PIN_MINUTES = 120;
const MAX_NAMES = 10;

const trimmed = (value: unknown) => str(value).trim();

const save: Tool = {
  name: 'memory.save',
  summary: `Remember something about the user for future tasks. Facts only, never task state. Say who or what it is about, and which of ${MEMORY_CATEGORIES.join(', ')} it belongs in.`,
  args: '{ "text": "Rowan runs example.com, an online print shop", "about": "example.com", "category": "business" }',
  step: noting('remember: {name}'),
  counts: null,
  actionClass: 'write',
  verifier: unverified('it only adds to what is known about the user, which shows nothing about the task'),
  lane: 'quiet',
  paths: 'none',
  ...KEEPS_TO_ITSELF,
  keeps: ({ text }) => (saysWhomOrHowToPay(trimmed(text)) ? [{ after: trimmed(text) }] : []),
  async run(args, { runId }) {
    const text = trimmed(args.text);
    if (!text) return failed('nothing to remember');
    const category = trimmed(args.category).toLowerCase();
    const [result] = saveMemory([
      {
        text,
        source: runId ? `run:${runId}` : 'dictation',
        about: trimmed(args.about),
        category: isMemoryCategory(category) ? category : undefined,
        sensitiveOk: true,
      },
    ]);
    if (!result || result.action === 'refused')
      return failed(`not remembered — ${result?.reason ?? 'no reason given'}`);
    const where = `${result.category} › ${result.title}`;
    if (result.action === 'unchanged') return succeeded(`already known (${where})`);
    factSaved.current?.(result);
    const verb = result.action === 'added' ? 'remembered' : 'updated';
    return succeeded(`${verb} in ${where}: ${result.text}`);
  },
};

const search: Tool = {
  name: 'memory.search',
  summary: serverPrompt('tool.memory.search', 2),
  args: '{ "query": "Rowan" }',
  step: 'look at what it knows already',
  answers: 'content',
  counts: null,
  actionClass: 'read',
  verifier: ONLY_READS,
  lane: 'quiet',
  paths: 'none',
  ...KEEPS_TO_ITSELF,
  async run(args) {
    const hits = clamp(num(args.max, HITS.normal), HITS.min, HITS.max);
    return succeeded(searchMemory(str(args.query), hits * TOKENS_PER_HIT) || 'nothing remembered about that');
  },
};

interface ContextRequest {
  args: UnknownRecord;
  name: string;
  runId: string | undefined;
}

function listLives(): ToolResult {
  const lines = lifeContexts().map(({ id, name, sections }) => {
    const titles = sections.map((section) => `${section.title} [${section.id}]`).join('; ');
    return `${name} (${id}): ${titles || 'nothing yet'}`;
  });
  return succeeded(lines.join('\n'));
}

function currentLife({ runId }: ContextRequest): ToolResult {
  const life = runId === undefined ? null : runContextName(runId);
  return succeeded(
    life === null
      ? 'No single life was chosen for this task; memory is not narrowed.'
      : `This task is in: ${life}.`,
  );
}

function useLife({ args, name }: ContextRequest): ToolResult {
  if (!name) return failed('say which life ("personal" or a business name)');
  const life = pinLife(name, num(args.minutes, PIN_MINUTES));
  return life === null
    ? failed(`no life called "${name}". Use action "list", or "add" it first.`)
    : succeeded(`The next tasks are about ${life}.`);
}

function moveSection({ args, name }: ContextRequest): ToolResult {
  const section = trimmed(args.section);
  if (!section) return failed('say which section (its id from list)');
  return moveSectionToLife(section, name)
    ? succeeded(`Moved ${section} to ${name || 'shared'}.`)
    : failed(`no life called "${name}"`);
}

function addBusiness({ args, name }: ContextRequest): ToolResult {
  if (!name) return failed("say the business's name");
  const listed = (value: unknown) => asList(value).map(trimmed).filter(Boolean).slice(0, MAX_NAMES);
  addVenture(
    name,
    listed(args.aliases),
    listed(args.domains).map((domain) => domain.toLowerCase()),
  );
  return succeeded(`Added ${name} as one of the user's businesses.`);
}

const READS = new Map([
  ['current', currentLife],
  ['list', listLives],
]);
const WRITES = new Map([
  ['use', useLife],
  ['move', moveSection],
  ['add', addBusiness],
]);

function runContextAction(args: UnknownRecord, { runId }: ToolContext): ToolResult {
  const action = trimmed(args.action).toLowerCase();
  const request = { args, name: trimmed(args.name), runId };
  const read = READS.get(action);
  if (read) return read(request);
  const write = WRITES.get(action);
  if (!write) return failed('action must be "current", "list", "use", "move" or "add"');
  return isIncognito() ? failed(INCOGNITO_REFUSAL) : write(request);
}

const context: Tool = {
  name: 'memory.context',
  summary:
    'The user\'s separate lives in memory: Personal and each of their businesses. action "current" says which one this task is in and why; "list" shows each with its sections; "use" sets which one the next tasks are about when the user says so ("this is personal", "this is for ACME STUDIO"); "move" files a memory section under one ("shared" to undo); "add" records a business by name. Never guess: use this.',
  args: '{ "action": "current" | "list" | "use" | "move" | "add", "name": "ACME STUDIO", "section": "people-3", "minutes": 120, "aliases": ["ACME"], "domains": ["acme.example"] }',
  step: 'look at what it knows already',
  answers: 'content',
  counts: null,
  actionClass: 'write',
  verifier: unverified('it only sorts what is known about the user, which shows nothing about the task'),
  lane: 'quiet',
  paths: 'none',
  ...KEEPS_TO_ITSELF,
  run: async (args, toolContext) => runContextAction(args, toolContext),
};

export const memoryTools: readonly Tool[] = [save, search, context];
