// Chores that run once in the life of an installation, remembered in the data file.
import { readData, writeData } from './data-file.ts';

export function needsLegacyUnmute(): boolean {
  return !readData().unmutedLegacyAt;
}

export function markLegacyUnmuted(): void {
  writeData({ ...readData(), unmutedLegacyAt: new Date().toISOString() });
}

export function needsAiReview(): boolean {
  return !readData().aiReviewedAt;
}

export function markAiReviewed(): void {
  writeData({ ...readData(), aiReviewedAt: new Date().toISOString() });
}
