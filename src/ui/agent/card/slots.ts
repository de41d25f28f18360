// The parts of the card that other features draw. Each is filled before the card is first drawn.
import type { ComponentType } from 'react';
import type { TerminalView, VideoCard } from '../../../shared/agent/run.ts';
import { Slot } from '../../../shared/basics/slot.ts';
import type { MeetView } from '../../../shared/meetings/view.ts';

/** A meeting borrows the card to ask who is there. Its view asks for its own height, and for the mouse. */
export const meetingRoster = new Slot<{
  /** A hook: null until the state is known. */
  useMeetView: () => MeetView | null;
  WhosHereCard: ComponentType<{ view: MeetView }>;
}>('meetingRoster');

export const videoView = new Slot<ComponentType<{ video: VideoCard }>>('videoView');

/** Given the terminals of a run that show on the desktop. */
export const terminalsView = new Slot<ComponentType<{ terminals: TerminalView[] }>>('terminalsView');
