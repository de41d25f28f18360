// The line under the bar: what just went wrong, or why the recording began. It goes by itself.
import { useState } from 'react';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import type { MeetView } from '../../../../shared/meetings/view.ts';
import { useSignalAfter } from '../../../kit/data/use-timers.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { meetStartReasonLine } from '../../../kit/language/meeting-texts.tsx';

const NOTE_MS = 4 * SECOND_MS;
const LONG_NOTE_MS = 12 * SECOND_MS;

/** Undefined once `value` has been shown for `ms`. A new value is shown afresh. */
function useShownFor<Value>(value: Value, ms: number): Value | undefined {
  const [seen, setSeen] = useState<{ value: Value }>();
  const isOver = seen?.value === value;
  useSignalAfter(!isOver && value, ms, () => setSeen({ value }));
  return isOver ? undefined : value;
}

export function usePromptNote({ error, startedBy, meetingId }: MeetView) {
  const t = useTranslate();
  const [note, setNote] = useState('');
  useSignalAfter(note, NOTE_MS, () => setNote(''));
  // Each view brings its sentences anew, so they are told apart by their words.
  const newError = useShownFor(t(error ?? ''), LONG_NOTE_MS);
  const startedFor = useShownFor(meetingId, LONG_NOTE_MS);
  const reason = startedFor ? meetStartReasonLine(startedBy, t) : '';
  return {
    note: note || newError || reason,
    reason: meetStartReasonLine(startedBy, t),
    setNote,
  };
}
