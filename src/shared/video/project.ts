// The records that planning hands to rendering and to the pages.
import { isOneOf } from '../basics/records.ts';
import type { Sayable } from '../language/said.ts';
import type { BrandKit } from './brand-kit.ts';
import type { Fact } from './fact.ts';
import type { TimedWord } from './footage/caption-lines.ts';
import type { Box } from './footage/edl.ts';
import type { PictureSubject, Storyboard } from './storyboard.ts';

/** A generated video, or an edit of the user's own footage. */
const VIDEO_KINDS = ['video', 'footage'] as const;
export type VideoKind = (typeof VIDEO_KINDS)[number];

export function isVideoKind(value: unknown): value is VideoKind {
  return isOneOf(value, VIDEO_KINDS);
}

/** An id names a folder, so nothing else may stand in it. */
export function isVideoId(value: unknown): value is string {
  return typeof value === 'string' && /^[a-z0-9-]{6,40}$/.test(value);
}

/** One of the user's own pictures or clips. */
export interface VideoAsset {
  /** "a1", "a2" and so on. */
  id: string;
  kind: 'image' | 'video';
  path: string;
  label: string;
  width?: number;
  height?: number;
  durationSec?: number;
  /** When it was taken, such as "2026-08-14 10:02"; absent where the file does not say. */
  taken?: string;
  /** What is said in a clip; none where nobody speaks. Absent for one that was not listened to. */
  words?: TimedWord[];
  /** The face that a clip shows most, in shares of its picture, for texts to keep off. */
  face?: Box;
  /** Where across it people are seen, from its first picture to its last. */
  people?: PictureSubject;
}

/** Where the facts came from. */
export interface VideoSource {
  kind:
    | 'sidecar'
    | 'txt'
    | 'md'
    | 'csv'
    | 'xlsx'
    | 'pdf'
    | 'docx'
    | 'web'
    | 'meeting'
    | 'notes'
    | 'prompt'
    | 'media';
  /** The path or address that was read. */
  ref?: string;
  title?: string;
  /** Whether a model read the text. */
  digested: boolean;
}

/** What `project.json` holds. */
export interface VideoProject {
  id: string;
  createdAt: number;
  request: string;
  storyboard: Storyboard;
  facts: Fact[];
  assets: VideoAsset[];
  source: VideoSource;
  /** The brand kit as it was when the video was planned. */
  brand: BrandKit | null;
  /** The project's folder. */
  dir: string;
}

export interface VideoJobStatus {
  id: string;
  projectId: string;
  state: 'planning' | 'ready' | 'rendering' | 'encoding' | 'verifying' | 'done' | 'failed' | 'cancelled';
  /** From 0 to 1. */
  progress: number;
  frame: number;
  totalFrames: number;
  message: Sayable;
  /** The agent run that asked for the video. */
  runId?: string;
  startedAt: number;
  updatedAt: number;
  error?: string;
}

/** The program is at work on the video. */
export const BUSY_STATES: readonly VideoJobStatus['state'][] = [
  'planning',
  'rendering',
  'encoding',
  'verifying',
];
