// Bridge handlers of the imports that end in review.
import { asString, asTrimmed, isOneOf } from '../../../../shared/basics/records.ts';
import type { Assistant } from '../../../../shared/memory/items.ts';
import { addFact } from '../../../agent/memory/items/store.ts';
import { handle } from '../../../core/bridge/handle.ts';
import { FLAGS } from '../../../core/machine/flags.ts';
import { pickAndImport, runFileImport, runPasteImport } from './given-text.ts';
import { startGuidedImport } from './guided.ts';
import { cancelImport, currentImport, parsePastedText } from './runs.ts';

const assistantOf = (value: unknown): Assistant | null =>
  isOneOf(value, ['chatgpt', 'claude']) ? value : null;

export function registerReviewHandlers(): void {
  if (FLAGS.memoryPage) {
    handle('memory:add-fact', (text: unknown) => addFact(asString(text)));
    handle('memory:parse-text', (text: unknown) => parsePastedText(asString(text)));
  }
  if (!FLAGS.memoryImport) return;
  handle('memory:import-start', (given: unknown) => {
    const source = assistantOf(given);
    if (!source) throw new Error("memory:import-start needs 'chatgpt' or 'claude'");
    return startGuidedImport(source);
  });
  handle('memory:import-paste', (source: unknown, text: unknown) =>
    runPasteImport(assistantOf(source), asString(text)),
  );
  handle('memory:import-file', (source: unknown, file: unknown) =>
    asTrimmed(file) ? runFileImport(assistantOf(source), asString(file)) : pickAndImport(assistantOf(source)),
  );
  handle('memory:import-state', currentImport);
  handle('memory:import-cancel', cancelImport);
}
