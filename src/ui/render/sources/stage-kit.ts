// The stage that draws planned scenes. Its feature fills this in when the page loads.
import { Slot } from '../../../shared/basics/slot.ts';
import type { SoundEvent } from '../../../shared/video-render/port-messages.ts';
import type { BrandKit } from '../../../shared/video/brand-kit.ts';
import type { VideoProject } from '../../../shared/video/project.ts';
import type { StoryboardStyle } from '../../../shared/video/storyboard.ts';
import type { Timeline } from '../../../shared/video/timeline.ts';
import type { StageTheme } from '../theme/stage-theme.ts';

export type { StageTheme };

export interface StagePlayer {
  load(project: VideoProject, timeline: Timeline, theme: StageTheme): Promise<void>;
  totalFrames(): number;
  setFrame(frame: number): void;
  /** Resolves when all that the frame shows is ready. */
  prepare(frame: number): Promise<void>;
  events(): SoundEvent[];
  errors(): { sceneId: string; error: string }[];
  destroy(): void;
}

export interface StageKit {
  buildTheme(
    style: Pick<StoryboardStyle, 'preset' | 'mode' | 'seed'>,
    look: { lang: string; dir: 'ltr' | 'rtl' },
    brand: BrandKit | null,
  ): StageTheme;
  loadFonts(theme: StageTheme): Promise<{ missing: string[]; ms: number }>;
  newPlayer(
    container: HTMLElement,
    options: { assetUrl?: (id: string) => string | null; transparent?: boolean },
  ): StagePlayer;
}

export const stageKit = new Slot<StageKit>('stageKit');
