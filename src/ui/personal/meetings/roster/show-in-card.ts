// Lends the agent card to meetings.
import { meetingRoster } from '../../../agent/card/slots.ts';
import { useMeetView } from '../use-meet-view.ts';
import { WhosHereCard } from './whos-here-card.tsx';

export function showMeetingInCard(): void {
  if (meetingRoster.isEmpty) meetingRoster.fill({ useMeetView, WhosHereCard });
}
