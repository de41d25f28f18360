// The graphics of an edit on a stage of their own: those that lie over the picture, or the cards that cover it.
import { withTimeout } from '../../../shared/basics/time.ts';
import type { SoundEvent } from '../../../shared/video-render/port-messages.ts';
import type { ResolvedOverlay } from '../../../shared/video/footage/resolve-edl.ts';
import type { SourceFacts } from '../sources/registry.ts';
import { decodeLogo } from '../scenes/logo.ts';
import { StagePlayer } from '../stage/stage-player.ts';
import type { StageTheme } from '../theme/stage-theme.ts';
import { arrangeGraphics, type GraphicPlace, withRoom } from './arrange-graphics.ts';
import { type FootagePayload, overlayStoryboard } from './overlay-storyboard.ts';

/** For a stage to load, and to get ready for a frame. */
const GRAPHICS_LIMIT_MS = 60_000;

const STAGES = {
  overlay: { prefix: 'fx-o', transparent: true, late: 'the graphics over the video did not load' },
  card: { prefix: 'fx-c', transparent: false, late: 'the full-frame cards did not load' },
} as const;

export interface Graphics {
  stage: StagePlayer;
  errors: SourceFacts['errors'];
  events: SoundEvent[];
  places: GraphicPlace[];
}

/** Undefined when the edit has none of that mode. */
export async function loadGraphics(
  mode: ResolvedOverlay['mode'],
  payload: FootagePayload,
  theme: StageTheme,
  box: HTMLElement,
): Promise<Graphics | undefined> {
  const overlays = withRoom(payload).filter((overlay) => overlay.mode === mode);
  if (overlays.length === 0) return undefined;
  const { prefix, transparent, late } = STAGES[mode];
  const { project, timeline } = overlayStoryboard(payload, overlays, prefix);
  const { pictures = {} } = payload;
  await Promise.all(Object.values(pictures).map(decodeLogo));
  const stage = new StagePlayer(box, { transparent, assetUrl: (id) => pictures[id] ?? null });
  const [closing] = overlays.flatMap(({ id }) => pictures[id] ?? []);
  const own = mode === 'card' && closing ? { ...theme, logo: { url: closing, at: 'end' as const } } : theme;
  await withTimeout(stage.load(project, timeline, own), GRAPHICS_LIMIT_MS, late);
  const places = mode === 'overlay' ? arrangeGraphics(stage, payload, theme) : [];
  const logos = Array.from(stage.stage.querySelectorAll<HTMLImageElement>('img.logo'));
  const damaged = logos.filter(({ naturalWidth }) => naturalWidth === 0);
  const lost = damaged.map((logo) => ({
    sceneId: logo.closest<HTMLElement>('[data-scene]')?.dataset.scene ?? '',
    error: 'the logo could not be read',
  }));
  return { stage, errors: [...stage.errors(), ...lost], events: stage.events(), places };
}

export async function poseGraphics(
  stage: StagePlayer | undefined,
  frame: number,
  late: string,
): Promise<void> {
  if (!stage) return;
  stage.setFrame(frame);
  await withTimeout(stage.prepare(frame), GRAPHICS_LIMIT_MS, late);
}
