// The page of the agent card's window: the bar, and under it the details of the run in front.
import { useEffect, useState, type ReactNode } from 'react';
import { SECOND_MS } from '../../../shared/basics/time.ts';
import { runAnswer } from '../../../shared/agent/tasks/run-answer.ts';
import { stopKeys } from '../../../shared/hotkeys/brake.ts';
import type { Sayable } from '../../../shared/language/said.ts';
import { dorvane } from '../../kit/bridge.ts';
import { useLiveSettings } from '../../kit/data/use-settings.ts';
import { useTakesSpoken } from '../../kit/data/use-takes-spoken.ts';
import { useEvery } from '../../kit/data/use-timers.ts';
import { useWasRead } from '../../kit/data/use-was-read.ts';
import { keyComboLabel } from '../../kit/keys/key-names.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { SurfaceErrorBoundary } from '../../kit/status/surface-error-boundary.tsx';
import { classNames } from '../../kit/styles/class-names.ts';
import { BRIEF_CHARS } from './brief-answer.ts';
import { BarStart, LiveBar, RestingBar } from './card-bar.tsx';
import { AgentCardErrorBoundary } from './card-error-boundary.tsx';
import {
  cardShape,
  cardView,
  displayPhase,
  isFinished,
  needsAnswer,
  runOnView,
  showsTime,
} from './card-state.ts';
import styles from './card.module.css';
import { CardDetails } from './details/card-details.tsx';
import { InterruptedRuns, useInterruptedRuns } from './details/interrupted-runs.tsx';
import { KeptRequestList, useKeptRequests } from './details/kept-requests.tsx';
import { usePanelState } from './details/use-panel-state.ts';
import { meetingRoster } from './slots.ts';
import { useCardDesk } from './use-card-desk.ts';
import { useAgentMicrophone } from './voice/use-agent-microphone.ts';
import { useAgentSpeech } from './voice/use-agent-speech.ts';
import { giveKeyboardBack, releaseInput } from './window/card-input.ts';
import { useCardDrag, useHookDragging } from './window/use-card-drag.ts';
import { useCardHover, usePeek } from './window/use-card-hover.ts';
import { requestHeightOf, useCardAppearance, useCardRegions } from './window/use-card-layout.ts';
import { routeWheelToAnswer } from './window/wheel-routing.ts';

type Roster = NonNullable<typeof meetingRoster.current>;

function RosterOrDesk({ useMeetView, WhosHereCard, children }: Roster & { children: ReactNode }) {
  const meeting = useMeetView();
  if (!meeting?.askingWhosHere) return children;
  return (
    <SurfaceErrorBoundary surface="Who's here card">
      <WhosHereCard view={meeting} />
    </SurfaceErrorBoundary>
  );
}

function CardRoot({ children }: { children: ReactNode }) {
  const { scale, side, maxHeight } = useCardAppearance();
  useCardRegions();
  return (
    <div
      className={classNames('receipt-root', styles.root)}
      data-side={side}
      data-surface="dark"
      style={{ '--card-scale': scale, '--card-max': maxHeight && `${maxHeight}px` }}
    >
      {children}
    </div>
  );
}

function AgentCard() {
  const t = useTranslate();
  const { settings } = useLiveSettings();
  const takesSpoken = useTakesSpoken(settings?.agentOffWithoutHelper);
  const [state, change] = useCardDesk();
  const microphone = useAgentMicrophone();
  const speech = useAgentSpeech();
  const [hearing, setHearing] = useState<Sayable>('');
  useEffect(() => dorvane.agent.onHearing(setHearing), []);
  const { kept, isNews } = useKeptRequests(takesSpoken);

  const run = runOnView(state, Boolean(hearing));
  const phase = displayPhase(run, microphone.recording);
  const panel = usePanelState(run, phase, change, microphone.cancel);
  useEffect(() => dorvane.notch.onKeyboardLost(giveKeyboardBack), []);
  const peek = usePeek(run?.id, microphone.recording, () => {
    if (!needsAnswer(phase) && !panel.text) releaseInput();
  });
  const isHeld = panel.text !== '' || (peek.isOver && needsAnswer(phase));
  useEffect(() => change({ heldId: (isHeld && run?.id) || null }), [isHeld, run?.id, change]);

  const pageDrag = useCardDrag();
  const dragging = useHookDragging() || pageDrag.dragging;
  const hovered = useCardHover(!needsAnswer(phase), dragging);
  const isLookedAt = hovered || dragging;

  // A coding agent's question waits for an answer, though its run is finished. A video that is done now is news again.
  const isResult = run && isFinished(phase) && !run.coding;
  const result = isResult ? [run.id, run.video?.state, runAnswer(run, t)].join(' ') : '';
  const wasRead = useWasRead(result, {
    chars: state.pinned ? result.length : Math.min(result.length, BRIEF_CHARS),
    isHeld: isLookedAt || speech.speaking || panel.text !== '',
  });
  const view = cardView(state, run, microphone.recording, peek.peekOpen);

  useEvery(SECOND_MS, () => change({ now: Date.now() }), showsTime(state.desk));

  const resting = !run && !microphone.recording && !microphone.error && !hearing;
  const offer = useInterruptedRuns(resting);
  const showsKept = kept.requests.length > 0 && !microphone.recording && (isNews || isLookedAt);
  const saysMore = isLookedAt || view.open || view.others.some(({ phase }) => !isFinished(phase));
  const isAside = wasRead && !saysMore && !microphone.error && !hearing && !showsKept;
  const keys = {
    agent: keyComboLabel(settings?.agentHotkey),
    followUp: keyComboLabel(settings?.followUpHotkey),
    stop: keyComboLabel(stopKeys(settings?.abortHotkey)),
  };
  const shape = microphone.recording ? 'listening' : cardShape(phase, run);
  const shell = (
    <div
      ref={requestHeightOf}
      className={classNames('receipt-shell', styles.shell)}
      data-phase={view.finished ? cardShape(phase, run) : phase}
      data-open={view.open}
      data-resting={isAside ? 'dot' : resting && !offer && !showsKept && (isLookedAt ? 'open' : 'dot')}
      onMouseEnter={peek.onMouseEnter}
      onMouseLeave={peek.onMouseLeave}
      onWheel={view.finished && view.open ? routeWheelToAnswer : undefined}
    >
      <div
        role="group"
        aria-label={t('Drag to move the bar')}
        className={classNames('receipt-bar', styles.bar)}
        data-state={resting ? 'idle' : shape}
        data-dragging={dragging}
        onPointerDown={pageDrag.onPointerDown}
      >
        {resting ? (
          <RestingBar agentKey={takesSpoken ? keys.agent : ''} />
        ) : isAside ? (
          <BarStart />
        ) : (
          <LiveBar {...{ view, shape, microphone, speech, hearing, keys, change }} pinned={state.pinned} />
        )}
      </div>
      {view.open && run && <CardDetails {...{ run, view, panel, keys, change }} />}
      {offer && <InterruptedRuns {...offer} />}
      {showsKept && <KeptRequestList {...kept} />}
    </div>
  );
  return meetingRoster.current ? <RosterOrDesk {...meetingRoster.current}>{shell}</RosterOrDesk> : shell;
}

export function AgentCardWindow() {
  return (
    <CardRoot>
      <AgentCardErrorBoundary>
        <AgentCard />
      </AgentCardErrorBoundary>
    </CardRoot>
  );
}
