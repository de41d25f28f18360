// What later features lend to videos.
import { Slot } from '../../../shared/basics/slot.ts';
import type { TimedWord } from '../../../shared/video/footage/caption-lines.ts';
import type { VideoAsset } from '../../../shared/video/project.ts';

/** Edits of the user's own footage, whose exports play on the card like any other video. */
export const footageEdits = new Slot<{
  /** Null when there is no such edit, or none that can be read. `exports` holds a path for each output format. */
  loadEdl(
    id: string,
  ): Promise<{ output: { format: string }; exports?: Readonly<Record<string, string | undefined>> } | null>;
  /** True when there was an export to stop. */
  cancelExport(id: string): Promise<boolean>;
}>('footageEdits');

/** What is said in one of the user's clips. */
export const clipWords = new Slot<(path: string, signal?: AbortSignal) => Promise<TimedWord[]>>('clipWords');

/** Who is seen in it; null where nobody is. */
export const clipFace = new Slot<
  (path: string, signal?: AbortSignal) => Promise<Required<Pick<VideoAsset, 'face' | 'people'>> | null>
>('clipFace');

/** What choosing music needs to know of a planned video. Times are in seconds. */
export interface VideoForMusic {
  request: string;
  transcript: string;
  /** What each scene shows first, behind the second at which it begins. */
  scenes: string;
  durationSec: number;
  cuts: readonly number[];
  /** The share of the video in which someone speaks. */
  speechFrac: number;
}

/** What choosing music gives. */
export type MusicPick =
  | {
      ok: true;
      path: string;
      gainDb?: number;
      startSec?: number;
      /** "own" for the user's own files. */
      license?: string;
      attribution?: string;
      title?: string;
      /** Why it was chosen, the best reason first. */
      why?: readonly string[];
    }
  | { ok: false; message?: string };

export interface MusicLimits {
  signal?: AbortSignal;
  /** Whether the run may read a file or folder of the user's. Without it, all of them. */
  mayRead?: (place: string) => boolean;
  /** The music that is there, of which the user wants no more. */
  insteadOf?: string;
}

/** Chooses music for a planned video, from the sound library. */
export const pickVideoMusic = new Slot<(video: VideoForMusic, limits: MusicLimits) => Promise<MusicPick>>(
  'pickVideoMusic',
);

/** Remembers that a saved video has this music. */
export const keptMusic = new Slot<(path: string) => Promise<void>>('keptMusic');

interface PageAnswer {
  ok: boolean;
  text: string;
}

/** The program's own background browser, for a look-up when the user's browser gives no answer. */
export const lookUpBrowser = new Slot<{
  /** Whether it can run on this computer, and is not in the user's hands. */
  backgroundAvailability(): Promise<{ ok: boolean }>;
  openPage(address: string): Promise<PageAnswer & { page?: number }>;
  /** The text marks elements with references such as "uid=12". */
  readPage(page: number): Promise<PageAnswer>;
  closePage(page: number): Promise<unknown>;
}>('lookUpBrowser');
