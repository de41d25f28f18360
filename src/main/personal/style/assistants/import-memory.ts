// Starts the import from other assistants: for a page, on a card of its own, or as a step of a run. One at a time.
import type { ChatSite } from '../../../../shared/browser/chat.ts';
import { fillPlaceholders, said } from '../../../../shared/language/said.ts';
import type { AssistantImportResult } from '../../../../shared/memory/assistant-import.ts';
import { browserCommand } from '../../../abilities/browser/bridge/commands.ts';
import { isBrowserConnected } from '../../../abilities/browser/bridge/helpers-present.ts';
import { memoryDir } from '../../../agent/memory/folder.ts';
import { saveMemory } from '../../../agent/memory/service/save.ts';
import { startWorkflow, type WorkflowContext } from '../../../agent/runs/workflow.ts';
import { logger } from '../../../core/log/logger.ts';
import { capturePrivacyScope } from '../../../core/store/incognito.ts';
import { wordedBy } from '../../../core/store/interface-words.ts';
import { askAssistant } from './chat/ask-assistant.ts';
import { runMemoryImport } from './run-import.ts';
import { ALL_SOURCES, IMPORT_SOURCES, newChatUrl } from './sources.ts';

const log = logger('memory');

const TITLE = 'Import what ChatGPT, Claude and Gemini know about you';
const inWords = wordedBy({ [TITLE]: 'استيراد ما يعرفه عنك ChatGPT وClaude وGemini' });

type Progress = Pick<WorkflowContext, 'signal' | 'step'>;

let pending: Promise<AssistantImportResult> | undefined;

async function askAssistants(
  sources: readonly ChatSite[],
  { signal, step }: Progress,
): Promise<AssistantImportResult> {
  const result = await runMemoryImport({
    dir: memoryDir(),
    sources,
    browserConnected: isBrowserConnected,
    save: saveMemory,
    signal,
    ask: (site, question, onRound) =>
      askAssistant({ site, label: IMPORT_SOURCES[site].label, url: newChatUrl(site) }, question, {
        command: browserCommand,
        signal,
        step,
        onRound,
        log: (line) => log.info(line),
      }),
  });
  for (const { source, status, message } of result.sources)
    log.info(`import ${source}: ${status} — ${fillPlaceholders(message)}`);
  return result;
}

/** Whoever asks while an import is under way waits for that one. */
function oneImport(begin: () => Promise<AssistantImportResult>): Promise<AssistantImportResult> {
  // Its answers may take minutes, and it stays private if it began so.
  pending ??= capturePrivacyScope()(begin).finally(() => {
    pending = undefined;
  });
  return pending;
}

/** Asks all assistants, on a card of its own. */
export function importMemory(): Promise<AssistantImportResult> {
  return oneImport(async () => {
    const result = await startWorkflow(inWords(TITLE), async (card) => {
      const value = await askAssistants(ALL_SOURCES, card);
      return { ok: value.ok, result: value.summary, value };
    });
    return result ?? { ok: false, sources: [], summary: said('The import could not start.') };
  });
}

/** As a step of a run, which shows its progress. */
export function importMemoryFor(
  sources: readonly ChatSite[],
  progress: Progress,
): Promise<AssistantImportResult> {
  return oneImport(() => askAssistants(sources, progress));
}
