// The lines that the makers of a video's sounds ask to be shown.
import type { ExportAudio } from './request.ts';

export function creditsFor(audio: ExportAudio | undefined): string[] {
  const credits = (audio?.tracks ?? []).map(({ attribution = '' }) => attribution.trim());
  return Array.from(new Set(credits)).filter(Boolean);
}
