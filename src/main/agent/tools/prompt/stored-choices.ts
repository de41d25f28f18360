// The standing tool choices on disk, and the blocks that they add to a run's opening turn.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { asList, asRecord, isRecord } from '../../../../shared/basics/records.ts';
import { logger } from '../../../core/log/logger.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { readStoredJson, writeStoredJson } from '../../../core/store/stored-json.ts';
import {
  AREA_LABELS,
  areaOf,
  choicesFor,
  MAX_SAID_CHARS,
  mergeChoices,
  preferenceLine,
  readToolChoice,
  type ToolChoice,
} from './tool-choices.ts';

const log = logger('agent');

const FILE = 'toolprefs.json';

export const TOOL_ORDER_BLOCK = serverPrompt('agent-tool-order', 1);

function isChoice(value: unknown): value is ToolChoice {
  const { tool, area, use, at } = asRecord(value);
  const knownArea = typeof area === 'string' && Object.hasOwn(AREA_LABELS, area);
  return typeof tool === 'string' && knownArea && typeof use === 'boolean' && typeof at === 'number';
}

export function loadChoices(): ToolChoice[] {
  return asList(readStoredJson(dataPath(FILE), isRecord)?.choices).filter(isChoice);
}

/** A choice that cannot be saved is no reason to fail the run that stated it. */
function saveChoices(choices: readonly ToolChoice[]): void {
  if (isIncognito()) return;
  try {
    writeStoredJson(dataPath(FILE), { v: 1, choices }, { indent: 2 });
  } catch (error) {
    log.warn(`could not save the tool choices: ${errorMessage(error)}`);
  }
}

/** @public Nothing calls it yet */
export function clearChoices(): void {
  saveChoices([]);
}

export function rememberCodingChoice(tool: string, said: string, at = Date.now()): void {
  const choice: ToolChoice = { tool, area: 'coding', use: true, said: said.slice(0, MAX_SAID_CHARS), at };
  saveChoices(mergeChoices(loadChoices(), [choice]));
}

/** Remembers the choices that the request states, and gives those that concern its area of work. */
export function toolBlocksFor(request: string, now = Date.now()): string[] {
  const stated = readToolChoice(request, now);
  const choices = mergeChoices(loadChoices(), stated);
  if (stated.length > 0) saveChoices(choices);

  const line = preferenceLine(choicesFor(request, choices));
  if (line) return [TOOL_ORDER_BLOCK, line];
  return areaOf(request) === 'general' ? [] : [TOOL_ORDER_BLOCK];
}
