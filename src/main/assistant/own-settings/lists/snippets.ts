// The agent's work on the phrases that type a stored text.
import type { Snippet } from '../../../../shared/data/app-data.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { quotedList } from '../../../../shared/text/strings.ts';
import { changeSnippets, newSnippet } from '../../../language/lexicon/handlers/snippets.ts';
import { readData } from '../../../core/store/data/data-file.ts';
import { str } from '../../../agent/tools/arguments.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import type { ToolResult } from '../../../agent/tools/tool.ts';
import { sameName } from '../catalogue/names.ts';
import { checkSnippet } from './checks.ts';
import { badArguments, type ListRequest, remember, REMOVES } from './list-tool.ts';

const TEXT_SHOWN = 120;

function line({ triggerPhrase, expansionText }: Snippet): string {
  const cut = expansionText.length > TEXT_SHOWN ? '…' : '';
  return `"${triggerPhrase}" → ${cutText(expansionText, TEXT_SHOWN)}${cut}`;
}

const undone = ({ triggerPhrase }: Snippet) => `Undone: the snippet "${triggerPhrase}" is as it was.`;

const without = (id: string) => (snippets: Snippet[]) => snippets.filter((snippet) => snippet.id !== id);

function addSnippet(phrase: string, { args, context }: ListRequest, known?: Snippet): ToolResult {
  const checked = checkSnippet(phrase, str(args.text));
  if (!checked.ok) return badArguments(checked.error);
  if (known) {
    return failed(`there is already a snippet for "${known.triggerPhrase}". Use action "edit" to change it.`);
  }
  const snippet = newSnippet({ triggerPhrase: checked.trigger, expansionText: checked.text });
  changeSnippets((snippets) => [snippet, ...snippets]);
  return remember(
    { list: 'snippets', op: 'added', item: snippet },
    `Made a snippet: say "${checked.trigger}" while dictating and it types the text.`,
    context,
    () => {
      changeSnippets(without(snippet.id));
      return undone(snippet);
    },
  );
}

function editSnippet(previous: Snippet, { args, context }: ListRequest): ToolResult {
  const { id, triggerPhrase, expansionText } = previous;
  const checked = checkSnippet(str(args.newTrigger) || triggerPhrase, str(args.text) || expansionText);
  if (!checked.ok) return badArguments(checked.error);
  const snippet = { ...previous, triggerPhrase: checked.trigger, expansionText: checked.text };
  const put = (record: Snippet) =>
    changeSnippets((snippets) =>
      snippets.some((other) => other.id === id)
        ? snippets.map((other) => (other.id === id ? record : other))
        : [record, ...snippets],
    );
  put(snippet);
  return remember(
    { list: 'snippets', op: 'edited', item: snippet, previous },
    `Changed the snippet "${snippet.triggerPhrase}".`,
    context,
    () => {
      put(previous);
      return undone(previous);
    },
  );
}

export function snippets(request: ListRequest): ToolResult | null {
  const { args, action, context } = request;
  const stored = readData().snippets;
  if (action === 'show') return succeeded(stored.map(line).join('\n') || 'There are no snippets yet.');
  const phrase = str(args.trigger ?? args.phrase);
  const meant = stored.find(({ triggerPhrase }) => sameName(triggerPhrase, phrase));
  if (action === 'add') return addSnippet(phrase, request, meant);
  if (!meant) {
    const triggers = quotedList(stored.map(({ triggerPhrase }) => triggerPhrase)) || 'none';
    return failed(`there is no snippet for "${phrase}". Snippets: ${triggers}.`);
  }
  if (action === 'edit') return editSnippet(meant, request);
  if (!REMOVES.includes(action)) return null;
  changeSnippets(without(meant.id));
  return remember(
    { list: 'snippets', op: 'removed', item: meant },
    `Deleted the snippet "${meant.triggerPhrase}".`,
    context,
    () => {
      changeSnippets((snippets) => [meant, ...without(meant.id)(snippets)]);
      return undone(meant);
    },
  );
}
