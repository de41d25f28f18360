// Cuts a stream of text into its lines. Pieces of an unfinished line are only joined when it ends, so that a long
// answer in small chunks takes no longer than its length.

/** Far more than any answer with pictures. A server that ends no line would otherwise fill the memory. */
const MAX_LINE_CHARS = 64 * 1024 * 1024;

/** Returns what to call with each chunk. The listener gets every finished line without its line feed. */
export function lineReader(
  onLine: (line: string) => void,
  maxChars = MAX_LINE_CHARS,
): (chunk: string) => void {
  let pieces: string[] = [];
  let length = 0;

  function add(piece: string): void {
    length += piece.length;
    if (length <= maxChars) pieces.push(piece);
    else pieces = [];
  }

  return (chunk) => {
    const [first = '', ...lines] = chunk.split('\n');
    add(first);
    for (const line of lines) {
      if (length <= maxChars) onLine(pieces.join(''));
      pieces = [];
      length = 0;
      add(line);
    }
  };
}
