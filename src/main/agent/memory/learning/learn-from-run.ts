// Asks a model, once and in the background, what a finished run has taught about the user.
import { logger } from '../../../core/log/logger.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import type { LearnableRun } from '../../loop/links.ts';
import { MAIL_ADDRESS } from '../../loop/prompt/capability/reach.ts';
import { askAgent } from '../../model/ask-agent.ts';
import { tombstones } from '../facts/agent-facts.ts';
import { memoryDir } from '../folder.ts';
import { listItems } from '../items/store.ts';
import { editMemory } from '../sections/edit.ts';
import type { MemorySaveResult } from '../sections/save.ts';
import { relatedFacts } from '../service/recall.ts';
import { saveMemory } from '../service/save.ts';
import { planMemoryChanges, readMemoryChanges, type PlannedChanges } from './changes.ts';

const log = logger('agent');

const LEARN_PROMPT = serverPrompt('agent-learn', 2);
const TRANSCRIPT_CHARS = 6000;
const RELATED_TO_CHARS = 1500;

export interface LearnedFromRun {
  added: MemorySaveResult[];
  /** A line for each. */
  updated: string[];
  /** The texts of the facts. */
  removed: string[];
}

const NOTHING: LearnedFromRun = { added: [], updated: [], removed: [] };

async function proposeChanges(
  task: string,
  transcript: string,
  signal?: AbortSignal,
): Promise<PlannedChanges | null> {
  const known = relatedFacts(`${task}\n${cutText(transcript, RELATED_TO_CHARS)}`);
  const knownLines = known.length > 0 ? known.map((fact) => `- ${fact}`) : ['(nothing related)'];
  const reply = await askAgent({
    label: 'learn',
    system: LEARN_PROMPT,
    turns: [
      {
        role: 'user',
        text: [`TASK: ${task}`, '', 'KNOWN:', ...knownLines, '', 'TRANSCRIPT:', transcript].join('\n'),
      },
    ],
    json: true,
    think: false,
    signal,
  });
  const unwanted = [...tombstones(), ...listItems().filter(({ status }) => status === 'rejected')];
  if (reply.ok) return planMemoryChanges(readMemoryChanges(reply.text), known, unwanted);
  log.info(`end-of-run learning skipped: ${reply.error ?? 'no reply'}`);
  return null;
}

function writeChanges({ add, edits }: PlannedChanges, source: string): LearnedFromRun {
  const saved = saveMemory(add.map((text) => ({ text, source, sensitiveOk: false })));
  const edited = edits.length > 0 ? editMemory(memoryDir(), edits, { source }) : null;
  return {
    added: saved.filter(({ action }) => action === 'added' || action === 'updated'),
    updated: edited?.changes.filter((change) => change.startsWith('edited')) ?? [],
    removed: edited?.removed ?? [],
  };
}

function isKnown(who: string): boolean {
  const address = MAIL_ADDRESS.exec(who)?.[0] ?? who;
  return relatedFacts(who).some((fact) => fact.includes(address));
}

/**
 * Whether anything can be new: in what the person said, as the run's own model has understood it, or in whom they have
 * reached. The addresses of several came from a list that keeps them.
 */
function mayTeach({ tells, reached }: LearnableRun): boolean {
  const [who] = reached;
  return tells || (who !== undefined && reached.length === 1 && !isKnown(who));
}

/** Never rejects. */
export async function learnFromRun(run: LearnableRun, signal?: AbortSignal): Promise<LearnedFromRun> {
  if (isIncognito() || !mayTeach(run)) return NOTHING;
  try {
    const transcript = cutText(run.transcript, TRANSCRIPT_CHARS);
    const changes = await proposeChanges(run.task, transcript, signal);
    // Incognito may have been switched on while the model was thinking.
    if (!changes || isIncognito()) return NOTHING;
    const learned = writeChanges(changes, `learned:${run.runId}`);
    const { added, updated, removed } = learned;
    if (added.length + updated.length + removed.length > 0)
      log.info(
        `memory kept current — learned ${added.length}, updated ${updated.length}, removed ${removed.length}`,
      );
    return learned;
  } catch (error) {
    log.warn('end-of-run learning failed:', error);
    return NOTHING;
  }
}
