// A meeting borrows the bar to offer and to run its recording.
import type { ComponentType, ReactNode } from 'react';
import { Slot } from '../../../shared/basics/slot.ts';
import type { MeetView } from '../../../shared/meetings/view.ts';
import { SurfaceErrorBoundary } from '../../kit/status/surface-error-boundary.tsx';
import type { BarView } from './state/bar-view.ts';

interface MeetingBar {
  /** A hook: null until the state is known. */
  useMeetView: () => MeetView | null;
  MeetPromptBar: ComponentType<{ view: MeetView }>;
}

/** Filled before the bar is first drawn. */
export const meetingBar = new Slot<MeetingBar>('meetingBar');

interface TakeoverProps {
  view: BarView;
  /** The dictation bar. */
  children: ReactNode;
}

function meetingTakesOver({ phase }: MeetView, bar: BarView): boolean {
  if (phase === 'idle') return false;
  return bar === 'idle' || (phase === 'offered' && bar !== 'working');
}

function MeetingOrBar({ useMeetView, MeetPromptBar, view, children }: MeetingBar & TakeoverProps) {
  const meeting = useMeetView();
  if (!meeting || !meetingTakesOver(meeting, view)) return children;
  return (
    <SurfaceErrorBoundary surface="bar" fallback={null}>
      <MeetPromptBar view={meeting} />
    </SurfaceErrorBoundary>
  );
}

export function MeetingTakeover(props: TakeoverProps) {
  return meetingBar.current ? <MeetingOrBar {...meetingBar.current} {...props} /> : props.children;
}
