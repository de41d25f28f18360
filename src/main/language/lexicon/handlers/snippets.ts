// The pages' calls on the snippets. Texts are stored exactly as given.
import { newId } from '../../../../shared/basics/ids.ts';
import { asString, requireString } from '../../../../shared/basics/records.ts';
import type { Snippet } from '../../../../shared/data/app-data.ts';
import { handle } from '../../../core/bridge/handle.ts';
import { deleteWithWayBack } from '../../../core/store/deletions.ts';
import { readData, writeData } from '../../../core/store/data/data-file.ts';
import { isSameTrigger } from '../../text/literals/snippets.ts';

export function changeSnippets(edit: (snippets: Snippet[]) => Snippet[]): Snippet[] {
  const data = readData();
  data.snippets = edit(data.snippets);
  writeData(data);
  return data.snippets;
}

type SnippetTexts = Pick<Snippet, 'triggerPhrase' | 'expansionText'>;

export function newSnippet(texts: SnippetTexts): Snippet {
  return { id: newId('snippet'), ...texts, createdAt: new Date().toISOString() };
}

function textsOf(trigger: unknown, expansion: unknown): SnippetTexts {
  return {
    triggerPhrase: requireString(trigger, 'The trigger phrase'),
    expansionText: requireString(expansion, 'The expansion'),
  };
}

/** Of two with one phrase, only the newer would ever be typed. */
function requireFree(triggerPhrase: string): void {
  const isTaken = readData().snippets.some((other) => isSameTrigger(other.triggerPhrase, triggerPhrase));
  if (isTaken) throw new Error('There is a snippet with that phrase already.');
}

export function installSnippetHandlers(): void {
  handle('snippets:list', () => readData().snippets);
  handle('snippets:add', (trigger, expansion) => {
    const texts = textsOf(trigger, expansion);
    requireFree(texts.triggerPhrase);
    const snippet = newSnippet(texts);
    return changeSnippets((snippets) => [snippet, ...snippets]);
  });
  handle('snippets:edit', (id, trigger, expansion) => {
    const texts = textsOf(trigger, expansion);
    // The agent can delete one while a page shows it.
    const before = readData().snippets.find((snippet) => snippet.id === id);
    if (!before) throw new Error('That snippet has been deleted.');
    // Two that are stored with one phrase can still be edited, also to tell them apart.
    if (!isSameTrigger(before.triggerPhrase, texts.triggerPhrase)) requireFree(texts.triggerPhrase);
    return changeSnippets((snippets) =>
      snippets.map((snippet) => (snippet.id === id ? { ...snippet, ...texts } : snippet)),
    );
  });
  handle('snippets:delete', (id) =>
    deleteWithWayBack(asString(id), {
      list: () => readData().snippets,
      remove: (gone) => changeSnippets((snippets) => snippets.filter((snippet) => snippet.id !== gone)),
      putBack: (snippet, index) => changeSnippets((snippets) => snippets.toSpliced(index, 0, snippet)),
    }),
  );
}
