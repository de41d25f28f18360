// The agent's work on the words that Dorvane spells the user's way.
import { addWord, dictionaryWords, removeWord } from '../../../language/lexicon/handlers/dictionary.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { str } from '../../../agent/tools/arguments.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import type { ToolResult } from '../../../agent/tools/tool.ts';
import { sameName } from '../catalogue/names.ts';
import { checkTerm } from './checks.ts';
import { badArguments, type ListRequest, remember, REMOVES } from './list-tool.ts';

const WORDS_SHOWN = 150;

function showWords(): ToolResult {
  const words = dictionaryWords();
  if (words.length === 0) return succeeded('The dictionary is empty.');
  const more = words.length > WORDS_SHOWN ? ' …' : '';
  return succeeded(`The dictionary has ${words.length}: ${words.slice(0, WORDS_SHOWN).join(', ')}${more}`);
}

export function dictionary({ args, action, context }: ListRequest): ToolResult | null {
  if (action === 'show') return showWords();
  const term = checkTerm(str(args.term ?? args.text ?? args.word));
  if (!term.ok) return badArguments(term.error);
  const word = term.value;

  if (action === 'add') {
    const wrong = collapseSpaces(str(args.wrong));
    if (!wrong && dictionaryWords().includes(word))
      return succeeded(
        `"${word}" is already in the dictionary. If something else is written in its place, add it again with that as "wrong".`,
      );
    const takeOut = addWord(word, wrong);
    return remember(
      { list: 'dictionary', op: 'added', item: word },
      `Added "${word}" to the dictionary — Dorvane will ${wrong ? `write it instead of "${wrong}"` : 'spell it that way'}.`,
      context,
      () => {
        takeOut();
        return `Undone: "${word}" is out of the dictionary.`;
      },
    );
  }
  if (!REMOVES.includes(action)) return null;
  const listed = dictionaryWords().find((known) => sameName(known, word));
  const bringBack = listed === undefined ? undefined : removeWord(listed);
  if (!listed || !bringBack) return failed(`"${word}" is not in the dictionary.`);
  return remember(
    { list: 'dictionary', op: 'removed', item: listed },
    `Removed "${listed}" from the dictionary.`,
    context,
    () => {
      bringBack();
      return `Undone: "${listed}" is back in the dictionary.`;
    },
  );
}
