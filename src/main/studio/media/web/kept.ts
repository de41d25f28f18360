// Transcripts that were read a moment ago, so that another part or a search costs no second reading.
import { setKeepingLast } from '../../../../shared/basics/bounded-map.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';

const KEEP_MS = 30 * MINUTE_MS;
const MAX_KEPT = 8;

export class KeptTranscripts<Transcript> {
  readonly #kept = new Map<string, { transcript: Transcript; at: number }>();

  remember(key: string, transcript: Transcript): void {
    this.#kept.delete(key);
    setKeepingLast(this.#kept, key, { transcript, at: Date.now() }, MAX_KEPT);
  }

  recall(key: string): Transcript | undefined {
    const entry = this.#kept.get(key);
    return entry && Date.now() - entry.at <= KEEP_MS ? entry.transcript : undefined;
  }
}
