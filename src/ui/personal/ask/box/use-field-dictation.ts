// Speaking into a text field. What could not be read stays at hand, to be tried again.
import { useEffect, useRef, useState } from 'react';
import type { Sayable } from '../../../../shared/language/said.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { type Clip, Listening } from '../../../kit/sound/listening.ts';

export interface FieldDictation {
  /** "reading": the recording is being turned into text. "unheard": there were no words in it. */
  state: 'idle' | 'listening' | 'reading' | 'unheard' | 'failed';
  /** Begins or ends listening. After a failure it tries the same recording again, if there is one. */
  toggle(): void;
  retry(): void;
  /** A recording waits to be read. */
  hasRecording: boolean;
  /** Why that recording could not be read, as a clause, where it is known. */
  reason: Sayable;
  discard(): void;
}

/** `onText` gets what was said, and is never given blank text. */
export function useFieldDictation(onText: (text: string) => void): FieldDictation {
  const [state, setState] = useState<FieldDictation['state']>('idle');
  const [held, setHeld] = useState<Clip | null>(null);
  const [reason, setReason] = useState<Sayable>('');
  const listening = useRef<Listening>(undefined);
  /** What is under way counts only while its number is the latest. */
  const turn = useRef(0);
  const latestOnText = useRef(onText);

  useEffect(() => {
    latestOnText.current = onText;
  }, [onText]);

  useEffect(
    () => () => {
      turn.current++;
      listening.current?.end();
    },
    [],
  );

  async function read(clip: Clip): Promise<void> {
    const own = ++turn.current;
    setHeld(clip);
    setState('reading');
    const answer = await dorvane.meet.dictateQuestion(clip.audio, clip.mimeType).catch(() => null);
    if (own !== turn.current) return;
    setReason(answer?.reason ?? '');
    if (!answer?.ok) return setState('failed');
    setHeld(null);
    const text = answer.text.trim();
    setState(text ? 'idle' : 'unheard');
    if (text) latestOnText.current(text);
  }

  async function listen(): Promise<void> {
    const own = ++turn.current;
    const session = new Listening();
    listening.current = session;
    setState('listening');
    try {
      const clip = await session.record();
      if (own !== turn.current) return;
      if (clip) await read(clip);
      else setState('idle');
    } catch {
      if (own === turn.current) setState('failed');
    }
  }

  function retry(): void {
    if (held) void read(held);
  }

  function toggle(): void {
    if (state === 'listening') listening.current?.end();
    else if (state !== 'reading') void (held ? read(held) : listen());
  }

  function discard(): void {
    turn.current++;
    listening.current?.end();
    setHeld(null);
    setState('idle');
  }

  return { state, toggle, retry, hasRecording: held !== null, reason, discard };
}
