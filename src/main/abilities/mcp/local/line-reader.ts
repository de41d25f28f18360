// Cuts a stream of text into its lines. Pieces of an unfinished line are only joined when it ends, so that a long
// answer in small chunks takes no longer than its length.

/** Returns what to call with each chunk. The listener gets every finished line without its line feed. */
export function lineReader(onLine: (line: string) => void): (chunk: string) => void {
  let pieces: string[] = [];
  return (chunk) => {
    const [first = '', ...lines] = chunk.split('\n');
    pieces.push(first);
    for (const line of lines) {
      const finished = pieces.join('');
      pieces = [line];
      onLine(finished);
    }
  };
}
