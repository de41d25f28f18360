// A meeting borrows the bar to offer and to run its recording.
import type { ComponentType, ReactNode } from 'react';
import { Slot } from '../../../shared/basics/slot.ts';
import { SurfaceErrorBoundary } from '../../kit/status/surface-error-boundary.tsx';
import type { BarView } from './state/bar-view.ts';

interface MeetingBar {
  /** A hook: the phase of the meeting view, or undefined without one. */
  useMeetingPhase: () => string | undefined;
  MeetPromptBar: ComponentType;
}

/**
 * Filled before the bar is first drawn.
 * @public Meetings
 */
export const meetingBar = new Slot<MeetingBar>('meetingBar');

interface TakeoverProps {
  view: BarView;
  /** The dictation bar. */
  children: ReactNode;
}

function meetingTakesOver(phase: string | undefined, view: BarView): boolean {
  if (!phase || phase === 'idle') return false;
  return view === 'idle' || (phase === 'offered' && view !== 'working');
}

function MeetingOrBar({ useMeetingPhase, MeetPromptBar, view, children }: MeetingBar & TakeoverProps) {
  if (!meetingTakesOver(useMeetingPhase(), view)) return children;
  return (
    <SurfaceErrorBoundary surface="bar" fallback={null}>
      <MeetPromptBar />
    </SurfaceErrorBoundary>
  );
}

export function MeetingTakeover(props: TakeoverProps) {
  return meetingBar.current ? <MeetingOrBar {...meetingBar.current} {...props} /> : props.children;
}
