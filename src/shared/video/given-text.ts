// Whether a text that a video shows is the user's own: it is then neither reworded nor put into capitals.
import { collapseSpaces } from '../text/strings.ts';
import type { VideoProject } from './project.ts';
import type { SlotValue } from './scenes/slots.ts';

/** A plan may write "Mon–Fri: 9 to 6" for "Mon-Fri 9 to 6". */
const wordsOf = (text: string) =>
  ` ${collapseSpaces(text.toLowerCase().replace(/[^\p{L}\p{M}\p{N}]+/gu, ' '))} `;

export const isGiven = (text: string, request: string) => wordsOf(request).includes(wordsOf(text));

function textsIn(value: SlotValue): string[] {
  if (typeof value === 'string') return [value];
  return typeof value === 'object' ? Object.values(value).flatMap(textsIn) : [];
}

/** A single word may just be what the video is about. */
export function showsGivenTexts({
  request,
  storyboard: { scenes },
}: Pick<VideoProject, 'request' | 'storyboard'>): boolean {
  return scenes
    .flatMap(({ slots }) => textsIn(slots))
    .some((text) => /\s/.test(text) && isGiven(text, request));
}
