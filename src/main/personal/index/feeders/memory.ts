// What the agent's memory holds about the user, a section to a node.
import { asNumber } from '../../../../shared/basics/records.ts';
import type { GraphBatch } from '../graph/vocabulary.ts';
import { text } from './common.ts';

export interface MemoryFeedEntry {
  /** Its id in the memory. */
  section: string;
  title: string;
  category: string;
  text: string;
  ts: number;
}

function memoryNodeId(section: string): string {
  return `mem:${section.replaceAll(/[^\p{L}\p{N}_.:-]+/gu, '-').slice(0, 80)}`;
}

export function memoryBatch(entries: readonly MemoryFeedEntry[]): GraphBatch {
  return {
    nodes: entries
      .filter((entry) => entry.section && entry.text.trim())
      .map((entry) => {
        const ts = asNumber(entry.ts);
        return {
          id: memoryNodeId(entry.section),
          kind: 'memory',
          ts,
          src: 'memory',
          body: { ts, title: text(entry.title, 200), text: text(entry.text, 8000), group: entry.category },
        };
      }),
  };
}
