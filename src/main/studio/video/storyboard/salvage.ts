// Reads a model's answer as JSON, and recovers the whole scenes of one that was cut off.
import { parseJson } from '../../../../shared/basics/records.ts';
import { embeddedJson } from '../../../../shared/text/embedded-json.ts';

export interface PartialAnswer {
  scenes: unknown[];
  meta?: unknown;
  style?: unknown;
}

/** A string, which may be cut off at the end of the text, or a mark that gives the record its structure. */
const TOKEN = /"(?:[^"\\]+|\\.)*(?:"|\\?$)|[{}[\]:,]/gs;

export function parseAnswer(text: string): unknown {
  return parseJson(text) ?? embeddedJson(text) ?? null;
}

/** Every scene that is complete so far, and `meta` and `style` once they are. */
export function scanPartial(text: string): PartialAnswer {
  const found: PartialAnswer = { scenes: [] };
  let depth = 0;
  let lastString = '';
  let key = '';
  let start = -1;
  const finish = (end: number) => {
    const value = start < 0 ? undefined : parseJson(text.slice(start, end));
    start = -1;
    return value;
  };

  for (const { 0: token, index } of text.matchAll(TOKEN)) {
    const isScene = key === 'scenes' && depth === 2;
    if (token === '{' || token === '[') {
      const isPart = depth === 1 && (key === 'meta' || key === 'style');
      if (token === '{' && (isPart || isScene)) start = index;
      depth++;
    } else if (token === '}' || token === ']') {
      depth--;
      const closesRecord = token === '}' && start >= 0;
      if (closesRecord && depth === 1 && (key === 'meta' || key === 'style')) found[key] = finish(index + 1);
      else if (closesRecord && depth === 2 && key === 'scenes') {
        const scene = finish(index + 1);
        if (scene !== undefined) found.scenes.push(scene);
      }
    } else if (depth === 1) {
      if (token === ':') key = lastString;
      else if (token === ',') key = '';
      else lastString = token.slice(1, -1);
    }
  }
  return found;
}

/** `salvaged` says that the answer was no valid JSON, and only its complete scenes were kept. */
export function parseOrSalvage(text: string): { value: unknown; salvaged: boolean } {
  const value = parseAnswer(text);
  if (value) return { value, salvaged: false };
  const { scenes, meta = {}, style = {} } = scanPartial(text);
  return scenes.length > 0
    ? { value: { v: 1, meta, style, scenes }, salvaged: true }
    : { value: null, salvaged: false };
}
