// Writes the page of material that a model is shown, within a number of characters.
import type { AskCitation } from '../../../../shared/ask/records.ts';

export class PageWriter {
  /** What the page lets an answer cite, by key. */
  readonly passages: Map<string, AskCitation>;
  readonly #lines: string[] = [];
  #left: number;

  constructor(budget: number, passages: ReadonlyMap<string, AskCitation> = new Map()) {
    this.#left = budget;
    this.passages = new Map(passages);
  }

  get left(): number {
    return this.#left;
  }

  /** False when the line does not fit. A shorter one still may. */
  push(line: string): boolean {
    if (line.length + 1 > this.#left) return false;
    this.#left -= line.length + 1;
    this.#lines.push(line);
    return true;
  }

  /** Pushes a line that carries the citation's key. */
  cite(line: string, citation: AskCitation): boolean {
    const fits = this.push(line);
    if (fits && !this.passages.has(citation.key)) this.passages.set(citation.key, citation);
    return fits;
  }

  /** A heading with its lines, up to the first that does not fit. */
  section(heading: string, entries: readonly { line: string; citation: AskCitation }[]): void {
    if (entries.length === 0 || !this.push(heading)) return;
    for (const { line, citation } of entries) if (!this.cite(line, citation)) break;
    this.push('');
  }

  get text(): string {
    return this.#lines.join('\n');
  }
}
