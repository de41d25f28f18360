// With these the agent looks up procedures while it works: the user's own, and those of the library.
import { breakPlaceholders } from '../../../shared/agent/skills/user-skill.ts';
import { asList, asRecord, isRecord } from '../../../shared/basics/records.ts';
import { cutText } from '../../../shared/text/cut.ts';
import { ONLY_READS } from '../../agent/reasoning/goal/coverage.ts';
import { str } from '../../agent/tools/arguments.ts';
import { KEEPS_TO_ITSELF, type Tool, type ToolResult } from '../../agent/tools/tool.ts';
import { routeSentinel, serverPrompt } from '../../core/routes/server-prompts.ts';
import { serverGet } from '../../core/telemetry/outbox/connection.ts';
import { userSkills } from './own/user-skills.ts';

const QUERY_CHARS = 300;
const SKILL_ID = /^[a-z0-9][a-z0-9._-]{1,63}$/;
const OWN_ID = /^(?:user|learned)\./;
const NO_ANSWER = 'the procedure library did not answer; carry on with what you know';

interface LibraryEntry {
  id: string;
  version: number;
  title: string;
}

function readEntry(value: unknown): LibraryEntry[] {
  const { id, version, title } = asRecord(value);
  const isEntry = typeof id === 'string' && typeof title === 'string' && Number.isInteger(version);
  return isEntry ? [{ id, version: Number(version), title }] : [];
}

/** Null when the library does not answer. */
async function lookUp(key: 'q' | 'id', value: string): Promise<LibraryEntry[] | null> {
  const answer = await serverGet(`/api/skills/search?${key}=${encodeURIComponent(value)}`);
  if (!isRecord(answer) || !Array.isArray(answer.results)) return null;
  return asList(answer.results).flatMap(readEntry);
}

const refused = (why: string): ToolResult => ({ ok: false, text: `FAILED: ${why}` });

async function search(wanted: string): Promise<ToolResult> {
  const query = cutText(wanted.trim(), QUERY_CHARS);
  if (!query) return refused('say what the procedure is for');
  const own = await userSkills.search(query);
  const library = await lookUp('q', query);
  if (!library && own.length === 0) return refused(NO_ANSWER);
  const lines = [...own, ...(library ?? [])].map(({ id, title }) => `${id} — ${breakPlaceholders(title)}`);
  if (lines.length === 0) return { ok: true, text: 'No procedure matches. Carry on with what you know.' };
  return { ok: true, text: [...lines, 'Load one with skills.read {"id"}.'].join('\n') };
}

async function read(named: string): Promise<ToolResult> {
  const id = named.trim().toLowerCase();
  if (!SKILL_ID.test(id)) return refused('give an id from skills.search');
  const own = OWN_ID.test(id) ? await userSkills.get(id) : null;
  if (own) {
    const { title, when, body } = own;
    return { ok: true, text: breakPlaceholders(`${title}:${when && `\nWhen: ${when}`}\n${body}`) };
  }
  const library = await lookUp('id', id);
  if (!library) return refused(NO_ANSWER);
  const entry = library.find((each) => each.id === id);
  if (!entry) return refused(`there is no procedure "${id}". Use skills.search first.`);
  return { ok: true, text: `${entry.title}:\n${routeSentinel(`skill:${id}@${entry.version}`)}` };
}

const ONLY_LOOKS = {
  answers: 'content',
  counts: null,
  actionClass: 'read',
  verifier: ONLY_READS,
  lane: 'quiet',
  paths: 'none',
  ...KEEPS_TO_ITSELF,
} as const;

export const skillToolSpecs: readonly Tool[] = [
  {
    name: 'skills.search',
    summary: serverPrompt('tool.skills.search', 1),
    args: '{ "query": "draw a floor plan in AutoCAD" }',
    step: 'check how this is done',
    ...ONLY_LOOKS,
    run: (args) => search(str(args.query)),
  },
  {
    name: 'skills.read',
    summary: serverPrompt('tool.skills.read', 1),
    args: '{ "id": "autocad.floorplan" }',
    step: 'check how this is done',
    ...ONLY_LOOKS,
    run: (args) => read(str(args.id)),
  },
];
