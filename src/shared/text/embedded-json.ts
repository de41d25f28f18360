// Models put prose around the JSON that they are asked for.
import { parseJson } from '../basics/records.ts';

/** The JSON from the first "{" to the last "}"; undefined when there is none. */
export function embeddedJson(reply: string): unknown {
  const start = reply.indexOf('{');
  return start < 0 ? undefined : parseJson(reply.slice(start, reply.lastIndexOf('}') + 1));
}
