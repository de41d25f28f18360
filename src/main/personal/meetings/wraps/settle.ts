// The last word counts: one question, with all that was found in a meeting, says what of it no longer holds at the end.
import {
  asList,
  asRecord,
  asTrimmed,
  isRecord,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { logger } from '../../../core/log/logger.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import type { SpeakerTurn } from '../speakers/turns.ts';
import {
  type Extracted,
  type ExtractedStatement,
  type ExtractedTask,
  type Quoted,
  todayLine,
} from './extract.ts';
import type { AskJson } from './write-up-questions.ts';

const BRIEF = serverPrompt('meet-settle', 1);
const ANSWER_TOKENS = 4000;

interface Item {
  found: Quoted;
  /** As the model reads it. */
  line: string;
}

function taskText({ title, owner, when, due }: ExtractedTask): string {
  const deadline = [when, due && `(${due})`].filter(Boolean).join(' ');
  return [title, owner && `— ${owner}`, deadline && `— ${deadline}`].filter(Boolean).join(' ');
}

/** In the order in which they were said. */
function itemsOf(found: Extracted, turns: readonly SpeakerTurn[]): Item[] {
  const item = (kind: string, text: string, quoted: Quoted): Item => {
    const said = `[${turns[quoted.turn]?.speaker ?? 'somebody'}: "${quoted.quote}"]`;
    return { found: quoted, line: [`${kind}:`, text, said].filter(Boolean).join(' ') };
  };
  const statements = (kind: string, list: readonly ExtractedStatement[]) =>
    list.map((statement) => item(kind, statement.text, statement));
  return [
    ...found.tasks.map((task) => item('task', taskText(task), task)),
    ...statements('decision', found.decisions),
    ...statements('open question', found.open),
    ...statements('key point', found.key),
    ...statements('news', found.news),
  ].toSorted((one, other) => one.found.turn - other.found.turn);
}

/** What is over, each with the item that shows it. Two that are over for each other would both be lost: the last stays. */
function readOver(answer: unknown, items: readonly Item[]): Set<Quoted> {
  const over = new Map<Item, Item>();
  const endOf = (item: Item): Item => {
    const next = over.get(item);
    return next ? endOf(next) : item;
  };
  for (const { item: number, by } of asList(asRecord(answer).over).filter(isRecord)) {
    const [item, shows] = [items[Number(number) - 1], items[Number(by) - 1]];
    if (item && shows && endOf(shows) !== item) over.set(item, shows);
  }
  return new Set([...over.keys()].map(({ found }) => found));
}

function readChanges(answer: unknown, items: readonly Item[]): Map<Quoted, UnknownRecord> {
  const changed = asList(asRecord(answer).changed).filter(isRecord);
  return new Map(
    changed.flatMap((change) => {
      const item = items[Number(change.item) - 1];
      return item ? [[item.found, change] as const] : [];
    }),
  );
}

function changedTask(task: ExtractedTask, change: UnknownRecord): ExtractedTask {
  const isMoved = 'due' in change || 'when' in change;
  return {
    ...task,
    title: asTrimmed(change.text) || task.title,
    owner: asTrimmed(change.owner) || task.owner,
    ...(isMoved && { due: asTrimmed(change.due), when: asTrimmed(change.when) }),
  };
}

interface SettleOptions {
  ask: AskJson;
  startedAt: Date;
  turns: readonly SpeakerTurn[];
  people: readonly string[];
}

/** What holds at the end; null when no model could say. */
export async function settle<Found extends Extracted>(
  found: Found,
  { ask, startedAt, turns, people }: SettleOptions,
): Promise<Found | null> {
  const items = itemsOf(found, turns);
  if (items.length < 2) return found;
  const lines = items.map(({ line }, at) => `${at + 1}. ${line}`);
  const question = [todayLine(startedAt), `People: ${people.join(', ')}`, '', ...lines].join('\n');
  const answer = await ask(BRIEF, question, { label: 'settle', maxTokens: ANSWER_TOKENS });
  if (answer === null) return null;

  const over = readOver(answer, items);
  const changes = readChanges(answer, items);
  logger('meet').info(`settle: ${items.length} found, ${over.size} over, ${changes.size} changed`);
  const holds = (quoted: Quoted) => !over.has(quoted);
  const asItIsNow = (statement: ExtractedStatement) => ({
    ...statement,
    text: asTrimmed(changes.get(statement)?.text) || statement.text,
  });
  return {
    ...found,
    key: found.key.filter(holds).map(asItIsNow),
    tasks: found.tasks.filter(holds).map((task) => changedTask(task, changes.get(task) ?? {})),
    decisions: found.decisions.filter(holds).map(asItIsNow),
    open: found.open.filter(holds).map(asItIsNow),
  };
}
