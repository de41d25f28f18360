// Lends the agent card to videos.
import { videoView } from '../../agent/card/slots.ts';
import { RunVideoCard } from './run-video-card.tsx';

export function showVideoInCard(): void {
  if (videoView.isEmpty) videoView.fill(RunVideoCard);
}
