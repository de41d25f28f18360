// An assistant's answer as JSON: an object whose keys are kinds of fact, somewhere in the text.
import {
  asRecord,
  isRecord,
  parseJson,
  toText,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { extractJsonObject } from '../../reasoning/reply/json-object.ts';
import { oneLine, similarity } from '../text/measures.ts';
import { DraftCollector, guessGroup, type ParsedFacts } from './drafts.ts';
import { KEY_TO_GROUP } from './headings.ts';

const BASE_CONFIDENCE = 0.8;
const UNCERTAIN_CONFIDENCE = 0.4;
/** From here on, an uncertain line says what a known one says. */
const SAME_LINE = 0.5;
const UNCERTAIN = 'uncertain';
const MIN_CHARS = 3;

const FENCED = /```(?:json|JSON)?([\s\S]*?)```/;
const BULLET_OR_BREAK = /\r?\n|(?<!\S)[•·*-](?=\s)/;
const NAME_FIELDS = ['name', 'term', 'title'];

/** Also reads what models get wrong: a comma after the last value, and typographic quotes. */
function parseLoose(block: string): UnknownRecord | null {
  const tidied = block.replace(/,(?=\s*[}\]])/g, '');
  const straight = tidied.replace(/[“”]/g, '"').replace(/[‘’]/g, "'");
  return [block, tidied, straight].map(parseJson).find(isRecord) ?? null;
}

const withLines = (name: string, lines: readonly string[]) =>
  lines.length > 0 ? `${name} — ${lines.join(', ')}` : name;

/** Any JSON value as lines. */
export function linesFrom(value: unknown): string[] {
  if (typeof value === 'string') {
    return value
      .split(BULLET_OR_BREAK)
      .map((piece) => piece.trim())
      .filter(Boolean);
  }
  if (Array.isArray(value)) return value.flatMap(linesFrom);
  if (!isRecord(value)) return [toText(value)].filter(Boolean);
  const nameField = NAME_FIELDS.find((field) => typeof value[field] === 'string');
  if (nameField === undefined)
    return Object.entries(value).map(([field, content]) => withLines(field, linesFrom(content)));
  const { [nameField]: name, ...rest } = value;
  return [withLines(toText(name), Object.values(rest).flatMap(linesFrom))];
}

function addUncertain(found: DraftCollector, lines: readonly string[]): void {
  for (const line of lines.map((text) => oneLine(text)).filter(({ length }) => length >= MIN_CHARS)) {
    const known = found.items.find((draft) => similarity(draft.text, line) >= SAME_LINE);
    if (known) known.confidence = UNCERTAIN_CONFIDENCE;
    else found.add(guessGroup(line), line, UNCERTAIN_CONFIDENCE);
  }
}

/** Null when the text holds no JSON object. */
export function parseAnswer(text: string): ParsedFacts | null {
  const block = extractJsonObject(FENCED.exec(text)?.[1] ?? text);
  const answer = block === null ? null : parseLoose(block);
  if (!answer) return null;
  const found = new DraftCollector();
  for (const [key, value] of Object.entries(answer)) {
    const group = KEY_TO_GROUP.get(key.trim().toLowerCase());
    if (group) for (const line of linesFrom(value)) found.add(group, line, BASE_CONFIDENCE);
  }
  addUncertain(found, linesFrom(asRecord(answer)[UNCERTAIN]));
  return found;
}
