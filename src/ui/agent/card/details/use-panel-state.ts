// What the details remember while they are closed, and when the card gets the keyboard for them.
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import type { AgentPhase, AgentRun } from '../../../../shared/agent/run.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { needsAnswer } from '../card-state.ts';
import type { ChangeCard } from '../use-card-desk.ts';
import { releaseInput, takeInput, wantMouse } from '../window/card-input.ts';

export function usePanelState(
  run: AgentRun | undefined,
  phase: AgentPhase,
  change: ChangeCard,
  stopRecording: () => void,
) {
  const [text, setText] = useState('');
  const [expandedId, setExpandedId] = useState<string>();
  const [edit, setEdit] = useState<{ confirmId?: string; text: string }>();
  const keyEvents = useBridgeData(() => dorvane.agent.keyTrace()).data?.events ?? 0;
  const textBox = useRef<HTMLTextAreaElement>(null);
  const confirm = run?.confirm;

  // Given back however the wait ends. After a spoken answer the agent's next keys would otherwise land here.
  const awaited = needsAnswer(phase) ? (confirm?.id ?? run?.id) : undefined;
  useEffect(() => {
    if (!awaited) return undefined;
    wantMouse(true);
    return releaseInput;
  }, [awaited]);

  const answerByKeys = useEffectEvent(() => {
    if (awaited) takeInput();
    textBox.current?.focus();
  });
  useEffect(
    () =>
      dorvane.agent.onFollowUp((chosenId) => {
        flushSync(() => change({ chosenId }));
        answerByKeys();
      }),
    [change],
  );

  /** The answer is given by hand, so what the microphone hears meanwhile is none. */
  function endInput(): void {
    releaseInput();
    stopRecording();
  }

  return {
    text,
    setText(words: string) {
      if (words) stopRecording();
      setText(words);
    },
    endInput,
    textBox,
    keyEvents,
    expanded: expandedId === run?.id,
    setExpanded: (expanded: boolean) => setExpandedId(expanded ? run?.id : undefined),
    draft: edit && edit.confirmId === confirm?.id ? edit.text : (confirm?.send?.text ?? ''),
    setDraft: (draft: string) => setEdit({ confirmId: confirm?.id, text: draft }),
  };
}

export type PanelState = ReturnType<typeof usePanelState>;
