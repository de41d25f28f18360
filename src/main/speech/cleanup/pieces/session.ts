// The record of one dictation that goes up in pieces.
import type { Settings } from '../../../../shared/settings/settings.ts';
import type { QuietEnds } from '../../transcription/clip.ts';
import type { EarlyCleanup } from '../incremental/slices.ts';
import type { MisheardFix } from '../misheard/brief.ts';
import type { ChunkPiece } from '../seams/stitch.ts';

/** A piece as it was recorded. */
export interface RecordedPiece {
  index: number;
  audio: Uint8Array;
  mimeType: string;
  durationMs: number;
  /** The cut in front of it was made in mid-speech. */
  hardCut: boolean;
  /** How much of its sound the piece before it has too. */
  overlapMs?: number;
  asrPrompt: string;
  pcm?: Float32Array;
}

/** Work in the air that can be called off. `result` never rejects. */
export interface Running<T = void> {
  result: Promise<T>;
  cancel: AbortController;
}

/** An early reading of the current piece, made while the speaker paused. Its result is null when it failed. */
export interface PauseRead extends Running<string | null> {
  piece: RecordedPiece;
  sentAt: number;
}

export interface EarlyCheck {
  /** The start of the transcript that has been read. */
  raw: string;
  found: MisheardFix[];
}

/** `before` is the end of the cleaned text that `text` continues. Null means that no model answered. */
export type EarlyCleaner = (
  text: string,
  signal: AbortSignal,
  before: string,
) => Promise<string | { text: string; polished?: boolean } | null>;
export type EarlyChecker = (text: string, signal: AbortSignal) => Promise<MisheardFix[] | null>;

export class ChunkSession {
  readonly id: string;
  readonly startedAt = Date.now();
  /** Once closed, late answers are dropped. */
  closed = false;
  /** Those that came with the latest piece. */
  settings?: Settings;
  language: string | null = null;
  /** By piece, how much of its sound the next one has too. */
  readonly overlaps = new Map<number, number>();
  /** By piece, as the recogniser heard it. */
  readonly quietEnds = new Map<number, QuietEnds>();

  /** In the order they came back. */
  readonly parts: ChunkPiece[] = [];
  readonly inFlight = new Map<number, Promise<void>>();
  /** A piece is here from the moment it is accepted until its text lands, so that nothing can lose its audio. */
  readonly failed = new Map<number, RecordedPiece>();
  /** Why the last of them failed at the key release. */
  failure: unknown;
  /** The pieces that held no speech. */
  readonly pauses = new Set<number>();
  speculation?: PauseRead;
  /** The recogniser context that was handed out for the final piece. */
  finalTail = '';

  readonly cleaner?: EarlyCleaner;
  cleaned: EarlyCleanup | null = null;
  attemptedRaw = '';
  pass?: Promise<void>;
  /** Lets the pass in the air land although the session is closed. */
  takingLastPass = false;

  readonly checker?: EarlyChecker;
  checked: EarlyCheck | null = null;
  checkAttemptedRaw = '';
  checking = false;

  /** By the text of a seam's window: its repair, or null when the stitched words stay. */
  readonly heals = new Map<string, string | null>();
  readonly healing = new Map<string, Running>();

  readonly #controllers = new Set<AbortController>();

  constructor(id: string, cleaner?: EarlyCleaner, checker?: EarlyChecker) {
    this.id = id;
    this.cleaner = cleaner;
    this.checker = checker;
  }

  /** Starts work that `cancelWork` calls off. */
  run<T>(work: (signal: AbortSignal) => Promise<T>): Running<T> {
    const cancel = new AbortController();
    this.#controllers.add(cancel);
    return { cancel, result: work(cancel.signal).finally(() => this.#controllers.delete(cancel)) };
  }

  /** Uploads, the pause read and the early passes; seam repairs go on. */
  cancelWork(): void {
    for (const controller of this.#controllers) controller.abort();
  }

  abort(): void {
    this.closed = true;
    this.cancelWork();
    for (const { cancel } of this.healing.values()) cancel.abort();
  }

  addPart({ index, hardCut, overlapMs }: RecordedPiece, text: string): void {
    this.parts.push({ index, text, hardCut, overlapMs, quiet: this.quietEnds.get(index) });
    this.failed.delete(index);
  }

  addPause(index: number): void {
    this.pauses.add(index);
    this.failed.delete(index);
  }

  hasLandedFrom(index: number): boolean {
    return this.parts.some((part) => part.index >= index);
  }

  /** The pieces that can be shown without a hole: those in front of the first that is still owed. */
  contiguousParts(): ChunkPiece[] {
    const landed = new Map(this.parts.toReversed().map((part) => [part.index, part]));
    const owed = [...this.inFlight.keys(), ...this.failed.keys()].filter(
      (index) => !landed.has(index) && !this.pauses.has(index),
    );
    const firstHole = Math.min(...owed);
    return [...landed.values()].filter(({ index }) => index < firstHole);
  }
}
