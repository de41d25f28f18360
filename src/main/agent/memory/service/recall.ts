// What a run is told of the user, and what it finds when it asks.
import { Slot } from '../../../../shared/basics/slot.ts';
import { logger } from '../../../core/log/logger.ts';
import { emit } from '../../../core/telemetry/events.ts';
import { personaSentinelFor } from '../../loop/prompt/system-prompt.ts';
import { memoryDir } from '../folder.ts';
import { contextLine } from '../lives/life-context.ts';
import { loadIndex } from '../sections/files.ts';
import { parseDoc } from '../sections/markdown.ts';
import { recallBlock, recallSections, sectionForPrompt, type MemoryRecall } from '../sections/recall.ts';
import { styleSentinelFor } from '../writing-tasks.ts';
import { decideContext, lifeForQuery } from './lives.ts';

const log = logger('memory');

const SEARCH = { budgetTokens: 1000, maxSections: 6 };
const RELATED = { budgetTokens: 600, maxSections: 5 };
const MAX_RELATED = 12;
/** "Call me Noura" and "I like prices in euros" hold for every task, and share no word with most. */
const OF_THE_USER = ['profile', 'preferences'] as const;

/** What the workspace's shared memory holds for a task. */
export const sharedBlock = new Slot<(task: string) => string>('sharedBlock');

function report(query: string, { sections }: MemoryRecall): void {
  if (sections.length > 0) emit('memory.recalled', { query, hits: sections.length });
}

const asParagraph = (text: string | undefined) => (text?.trim() ? `\n\n${text.trim()}` : '');

/** The memory block of a run: empty, or beginning with a blank line. Never throws. */
export function recallForTask(
  task: string,
  budgetTokens?: number,
  forceStyle = false,
  runId?: string,
): string {
  try {
    const dir = memoryDir();
    const index = loadIndex(dir);
    const choice = decideContext(index, task, runId);
    const recall = recallSections(dir, task, {
      index,
      always: OF_THE_USER,
      exclude: choice.excluded,
      // Anything else means the usual budget.
      budgetTokens: budgetTokens !== undefined && budgetTokens >= 0 ? budgetTokens : undefined,
    });
    report(task, recall);
    return [
      recallBlock(recall),
      asParagraph(sharedBlock.current?.(task)),
      asParagraph(contextLine(choice)),
      styleSentinelFor(task, forceStyle),
      personaSentinelFor(),
    ].join('');
  } catch (error) {
    log.error('recall failed:', error);
    return '';
  }
}

/** The matching sections as prompt text, or the empty text. */
export function searchMemory(query: string, budgetTokens = SEARCH.budgetTokens): string {
  const dir = memoryDir();
  const index = loadIndex(dir);
  const { excluded: exclude } = lifeForQuery(index, query);
  const recall = recallSections(dir, query, { ...SEARCH, index, exclude, budgetTokens });
  report(query, recall);
  return recall.sections.map(sectionForPrompt).filter(Boolean).join('\n\n');
}

/** The texts of facts that have to do with a text, for showing what is already known. */
export function relatedFacts(text: string): string[] {
  try {
    const { sections } = recallSections(memoryDir(), text, RELATED);
    const facts = sections.flatMap(
      (recalled) => parseDoc(recalled.entry.category, recalled.text).sections[0]?.facts ?? [],
    );
    return [...new Set(facts.map((fact) => fact.text))].slice(0, MAX_RELATED);
  } catch {
    return [];
  }
}
