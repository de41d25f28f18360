// The user's notes on a live meeting: typed here, kept by the main process.
import { useState } from 'react';
import type { LiveTranscript } from '../../../../shared/meetings/live-transcript.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { useSignalAfter } from '../../../kit/data/use-timers.ts';

const TYPING_PAUSE_MS = 600;

/** A push that only echoes what was typed never disturbs the typing. */
export function useOwnNotes(transcript: LiveTranscript | undefined): [string, (notes: string) => void] {
  const [notes, setNotes] = useState('');
  /** What the main process has. */
  const [known, setKnown] = useState<string>();
  const stored = transcript?.thoughts;
  const [lastStored, setLastStored] = useState(stored);
  if (stored !== undefined && stored !== lastStored) {
    setLastStored(stored);
    if (stored !== known) {
      setNotes(stored);
      setKnown(stored);
    }
  }
  const isUnsent = known !== undefined && notes !== known;
  useSignalAfter(isUnsent && notes + known, TYPING_PAUSE_MS, () => {
    setKnown(notes);
    void dorvane.meet.liveThoughts(notes);
  });
  return [notes, setNotes];
}
