// Lays out the texts that the model and the log are given: headed sections, and paragraphs of lines.

/** A heading with its lines, or nothing when there are none. */
export function section(heading: string, lines: readonly string[]): string[] {
  return lines.length > 0 ? [heading, ...lines] : [];
}

/** Blocks of lines with an empty line between them. An empty block leaves no gap. */
export function paragraphs(blocks: readonly (readonly string[])[]): string {
  return blocks
    .filter((lines) => lines.length > 0)
    .map((lines) => lines.join('\n'))
    .join('\n\n');
}

export function withReason(text: string, reason: string | undefined): string {
  return reason ? `${text} — ${reason}` : text;
}
