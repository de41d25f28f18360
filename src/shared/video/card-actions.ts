// What the agent card can ask about the video that it shows.

export const VIDEO_ACTIONS = ['reveal', 'open', 'copy', 'cancel'] as const;
export type VideoAction = (typeof VIDEO_ACTIONS)[number];

export interface VideoActionResult {
  ok: boolean;
  /** A sentence for the user. */
  message?: string;
}
