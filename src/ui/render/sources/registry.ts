// The kinds of picture that the page can draw. An export names one, and its payload goes to the source of that kind.
import type { SoundEvent } from '../../../shared/video-render/port-messages.ts';

export interface Placement {
  /** Exactly the video's size, at the page's top left. */
  box: HTMLElement;
  width: number;
  height: number;
  fps: number;
}

export interface SourceFacts {
  totalFrames: number;
  /** Sound cues, by frame. */
  events: SoundEvent[];
  /** Graphics that could not be built. The rest is drawn all the same. */
  errors: { sceneId: string; error: string }[];
  fontsMs: number;
  missingFonts: string[];
  /** Where graphics stand that found their own place. */
  places?: { id: string; where: string; ms?: number }[];
}

export interface FrameSource {
  load(): Promise<SourceFacts>;
  /** Resolves when the frame is fully drawn. Frames may be asked for in any order. */
  frame(frame: number): Promise<void>;
  destroy(): void;
}

export type SourceFactory = (payload: unknown, place: Placement) => FrameSource;

const factories = new Map<string, SourceFactory>();

export function registerFrameSource(kind: string, factory: SourceFactory): void {
  factories.set(kind, factory);
}

export function frameSourceFor(kind: string): SourceFactory | null {
  return factories.get(kind) ?? null;
}
