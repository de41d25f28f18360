// Splits a stream of server-sent events into its events.

export interface SseEvent {
  /** "message" when the event names none. */
  event: string;
  data: string;
  id?: string;
}

function readBlock(block: string): SseEvent[] {
  let event = 'message';
  let id: string | undefined;
  const data: string[] = [];
  for (const line of block.split('\n')) {
    if (!line || line.startsWith(':')) continue;
    const [, name = '', value = ''] = /^([^:]*)(?:: ?(.*))?$/s.exec(line) ?? [];
    if (name === 'event') event = value;
    else if (name === 'data') data.push(value);
    else if (name === 'id') id = value;
  }
  return data.length > 0 ? [{ event, data: data.join('\n'), ...(id !== undefined && { id }) }] : [];
}

/** The finished events, and the text after the last blank line. */
export function parseSse(text: string): { events: SseEvent[]; rest: string } {
  const blocks = text.replace(/\r\n?/g, '\n').split('\n\n');
  const rest = blocks.pop() ?? '';
  return { events: blocks.flatMap(readBlock), rest };
}

/** Returns what to call with each chunk. An unfinished event is only looked at again once it may have ended. */
export function sseReader(): (chunk: string) => SseEvent[] {
  let pieces: string[] = [];
  let endedLine = false;
  let endedWithReturn = false;
  return (chunk) => {
    // Half of a line end may come with the next chunk.
    const text = (endedWithReturn ? chunk.replace(/^\n/, '') : chunk).replace(/\r\n?/g, '\n');
    if (chunk) endedWithReturn = chunk.endsWith('\r');
    if (!text) return [];
    const mayEndEvent = text.includes('\n\n') || (endedLine && text.startsWith('\n'));
    endedLine = text.endsWith('\n');
    pieces.push(text);
    if (!mayEndEvent) return [];
    const { events, rest } = parseSse(pieces.join(''));
    pieces = [rest];
    return events;
  };
}
