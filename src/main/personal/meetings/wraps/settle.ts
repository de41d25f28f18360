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
import { type FoundItem, foundInPlace } from './found-items.ts';
import type { AskJson } from './write-up-questions.ts';

const BRIEF = serverPrompt('meet-settle', 1);
const ANSWER_TOKENS = 4000;

/**
 * What is over, each with the item that shows it, or with 0 for a line of the talk. Two that are over for each other would
 * both be lost: the last stays.
 */
function readOver(answer: unknown, items: readonly FoundItem[]): Set<Quoted> {
  const over = new Map<FoundItem, FoundItem | null>();
  const endOf = (item: FoundItem): FoundItem => {
    const next = over.get(item);
    return next ? endOf(next) : item;
  };
  for (const { item: number, by } of asList(asRecord(answer).over).filter(isRecord)) {
    const item = items[Number(number) - 1];
    const shows = by === 0 ? null : items[Number(by) - 1];
    if (item && shows !== undefined && (!shows || endOf(shows) !== item)) over.set(item, shows);
  }
  return new Set([...over.keys()].map(({ found }) => found));
}

function readChanges(answer: unknown, items: readonly FoundItem[]): Map<Quoted, UnknownRecord> {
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
  const { items, text } = foundInPlace(found, turns);
  if (items.length < 2) return found;
  const question = [todayLine(startedAt), `People: ${people.join(', ')}`, '', text].join('\n');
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
