// Which dictations the index is known to hold in this run of the program, by the ids that the history gives them.
import { dictationNodeId } from '../graph/vocabulary.ts';

const PREFIX = dictationNodeId('');

function dictationsAmong(nodeIds: readonly string[]): string[] {
  return nodeIds.filter((id) => id.startsWith(PREFIX)).map((id) => id.slice(PREFIX.length));
}

export class ArchivedDictations {
  readonly #stored = new Set<string>();
  /** On their way to the index. */
  readonly #sent = new Set<string>();

  has(id: string): boolean {
    return this.#stored.has(id);
  }

  /** Those that are neither stored nor on their way; they are now. */
  markArchiving(ids: readonly string[]): string[] {
    const fresh = ids.filter((id) => !this.#stored.has(id) && !this.#sent.has(id));
    for (const id of fresh) this.#sent.add(id);
    return fresh;
  }

  confirm(nodeIds: readonly string[]): void {
    for (const id of dictationsAmong(nodeIds)) {
      this.#stored.add(id);
      this.#sent.delete(id);
    }
  }

  /** They did not arrive, and can be sent again. */
  release(nodeIds: readonly string[]): void {
    for (const id of dictationsAmong(nodeIds)) this.#sent.delete(id);
  }

  clear(): void {
    this.#stored.clear();
  }
}
