// The standing tool choices on disk, and the blocks that they add to a run's opening turn.
import { orElse } from '../../../../shared/basics/attempt.ts';
import { asList, asRecord } from '../../../../shared/basics/records.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { KeptState } from '../../../core/store/kept-state.ts';
import {
  AREA_LABELS,
  choicesFor,
  MAX_SAID_CHARS,
  mergeChoices,
  namesTool,
  preferenceLine,
  readToolChoice,
  type ToolChoice,
} from './tool-choices.ts';

export const TOOL_ORDER_BLOCK = serverPrompt('agent-tool-order', 1);

function isChoice(value: unknown): value is ToolChoice {
  const { tool, area, use, at } = asRecord(value);
  const knownArea = typeof area === 'string' && Object.hasOwn(AREA_LABELS, area);
  return typeof tool === 'string' && knownArea && typeof use === 'boolean' && typeof at === 'number';
}

const kept = new KeptState<readonly ToolChoice[]>(
  'toolprefs.json',
  (stored) => asList(asRecord(stored).choices).filter(isChoice),
  { indent: 2, toStored: (choices) => ({ v: 1, choices }) },
);

/** Choices that cannot be read or saved now are no reason to fail the run that needs them. */
export function loadChoices(): readonly ToolChoice[] {
  return orElse(() => kept.current, []);
}

function addChoices(stated: readonly ToolChoice[]): void {
  if (!isIncognito()) kept.note((choices) => mergeChoices(choices, stated));
}

export function rememberCodingChoice(tool: string, said: string, at = Date.now()): void {
  const choice: ToolChoice = { tool, area: 'coding', use: true, said: said.slice(0, MAX_SAID_CHARS), at };
  addChoices([choice]);
}

/** Remembers the choices that the request states. Gives those that concern its area, and the order where a tool is named. */
export function toolBlocksFor(request: string, now = Date.now()): string[] {
  const stated = readToolChoice(request, now);
  const choices = mergeChoices(loadChoices(), stated);
  if (stated.length > 0) addChoices(stated);

  const line = preferenceLine(choicesFor(request, choices));
  if (line) return [TOOL_ORDER_BLOCK, line];
  return namesTool(request) ? [TOOL_ORDER_BLOCK] : [];
}
