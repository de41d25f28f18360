// What a change of the user's lists makes their later words stand for.
import type { KeptWords } from '../../../../shared/agent/tool-facts.ts';
import { asList, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { saysWhomOrHowToPay } from '../../../agent/safety/kept-words.ts';
import { str } from '../../../agent/tools/arguments.ts';
import { readData } from '../../../core/store/data/data-file.ts';
import { sanitiseDraft } from '../../commands/shortcuts/drafts.ts';
import { listRoutines, listVoiceShortcuts } from '../../commands/shortcuts/store.ts';
import { stepsText } from '../../commands/shortcuts/unseen.ts';
import { sameName } from '../catalogue/names.ts';
import { REMOVES } from './list-tool.ts';
import { firstPhrase } from './phrases.ts';

/** Null where nothing can lead the user elsewhere. */
export type KeptByChange = (args: UnknownRecord, action: string) => KeptWords | null;

const removes = (action: string) => REMOVES.includes(action);

export const keptSnippet: KeptByChange = (args, action) => {
  const phrase = str(args.trigger ?? args.phrase);
  const stored = readData().snippets.find(({ triggerPhrase }) => sameName(triggerPhrase, phrase));
  const before = stored?.expansionText;
  const name = str(args.newTrigger) || phrase;
  return { name, before, ...(!removes(action) && { after: str(args.text) || before, exact: true }) };
};

export const keptWord: KeptByChange = (args, action) => {
  const term = str(args.term ?? args.text ?? args.word);
  const wrong = str(args.wrong);
  return removes(action)
    ? { name: term, before: term }
    : { ...(wrong && { name: wrong }), after: term, exact: true };
};

export const keptCommand: KeptByChange = (args, action) => {
  const stored = listVoiceShortcuts().find(isMeant(args));
  // What the agent makes anew is shown before it first runs.
  if (!stored) return null;
  const changed = sanitiseDraft({ phrases: stored.phrases, steps: args.steps ?? stored.steps });
  const after = 'draft' in changed ? stepsText({ ...stored, ...changed.draft }) : '';
  return { name: firstPhrase(stored), before: stepsText(stored), ...(!removes(action) && { after }) };
};

export const keptRoutine: KeptByChange = (args, action) => {
  const stored = action === 'add' ? undefined : listRoutines().find(isMeant(args));
  const after = str(args.instruction ?? args.text) || stored?.instruction;
  return {
    name: stored ? firstPhrase(stored) : str(asList(args.phrases)[0]),
    before: stored?.instruction,
    ...(!removes(action) && { after }),
  };
};

export const keptFact: KeptByChange = (args, action) => {
  const [text, to] = [str(args.text ?? args.fact), str(args.to ?? args.newText ?? args.value ?? args.new)];
  return action === 'add' ? whomOrHowToPay('', text) : whomOrHowToPay(text, to);
};

/** Only where it says whom, or how to pay: any other fact leads nowhere else. */
export function whomOrHowToPay(before: string, after: string): KeptWords | null {
  if (![before, after].some(saysWhomOrHowToPay)) return null;
  return { ...(before && { before }), ...(after && { after }) };
}

function isMeant(args: UnknownRecord): (item: { id: string; phrases: string[] }) => boolean {
  const name = str(args.phrase ?? args.id ?? args.name);
  return ({ id, phrases }) => id === name || phrases.some((phrase) => sameName(phrase, name));
}
