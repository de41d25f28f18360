// History entries for tests and benchmarks.
import type { TranscriptEntry } from '../../../src/shared/data/transcript.ts';

export function transcript(id: string, fields: Partial<TranscriptEntry> = {}): TranscriptEntry {
  return {
    id,
    timestamp: '2025-03-05T12:00:00.000Z',
    rawText: 'hello there',
    correctedText: 'Hello there.',
    wordCount: 2,
    wpm: 0,
    appContext: 'other',
    styleUsed: 'casual',
    formatMode: 'prose',
    intent: 'prose',
    ...fields,
  };
}
