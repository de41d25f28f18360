// The graphics of an edit on a stage of their own: those that lie over the picture, or the cards that cover it.
import { SECOND_MS, withTimeout } from '../../../shared/basics/time.ts';
import type { SoundEvent } from '../../../shared/video-render/port-messages.ts';
import type { VideoAsset } from '../../../shared/video/project.ts';
import type { ResolvedOverlay } from '../../../shared/video/footage/resolve-edl.ts';
import type { SourceFacts } from '../sources/registry.ts';
import { decodeLogo, logoGround } from '../scenes/logo.ts';
import { lostMedia } from '../scenes/media/user-media.ts';
import { StagePlayer } from '../stage/stage-player.ts';
import type { StageTheme } from '../theme/stage-theme.ts';
import {
  arrangeGraphics,
  type GraphicPlace,
  type MovingGraphic,
  poseMoving,
  withRoom,
} from './arrange-graphics.ts';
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
  moving: MovingGraphic[];
  fps: number;
}

const isPhoto = ({ t }: Pick<ResolvedOverlay, 't'>) => t === 'image_focus';

async function measured({ id, url }: { id: string; url: string }): Promise<VideoAsset> {
  const image = new Image();
  image.src = url;
  await image.decode().catch(() => undefined);
  return {
    id,
    kind: 'image',
    path: url,
    label: '',
    width: image.naturalWidth,
    height: image.naturalHeight,
  };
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
  const { pictures = {}, resolved } = payload;
  const { fps } = resolved;
  const shown = overlays.flatMap(({ id, t }) => (pictures[id] ? [{ id, t, url: pictures[id] }] : []));
  const [photos, logos] = [shown.filter(isPhoto), shown.filter((picture) => !isPhoto(picture))];
  await Promise.all(logos.map(({ url }) => decodeLogo(url)));
  const assets = await Promise.all(photos.map(measured));
  const stage = new StagePlayer(box, { transparent, assetUrl: (id) => pictures[id] ?? null });
  const closing = logos.find(({ t }) => t === 'end_card')?.url;
  const own = mode === 'card' && closing ? { ...theme, logo: { url: closing, at: 'end' as const } } : theme;
  // A logo that needs a ground of its own has the whole page for it.
  const closingGround = logoGround('cta_outro', own) ?? payload.closingGround;
  const { project, timeline } = overlayStoryboard({ ...payload, closingGround }, overlays, prefix);
  await withTimeout(stage.load({ ...project, assets }, timeline, own), GRAPHICS_LIMIT_MS, late);
  const { places, moving } =
    mode === 'overlay' ? arrangeGraphics(stage, payload, theme) : { places: [], moving: [] };
  const images = Array.from(stage.stage.querySelectorAll<HTMLImageElement>('img.logo'));
  const damaged = images.filter(({ naturalWidth }) => naturalWidth === 0);
  const lost = [
    ...damaged.map((image) => image.closest<HTMLElement>('[data-scene]')?.dataset.scene ?? ''),
    ...(await lostMedia(stage.stage)).map(({ sceneId }) => sceneId),
  ].map((sceneId) => ({ sceneId, error: 'a picture or logo could not be read' }));
  return { stage, errors: [...stage.errors(), ...lost], events: stage.events(), places, moving, fps };
}

export async function poseGraphics(
  graphics: Graphics | undefined,
  frame: number,
  late: string,
): Promise<void> {
  if (!graphics) return;
  const { stage, moving, fps } = graphics;
  stage.setFrame(frame);
  poseMoving(moving, (frame * SECOND_MS) / fps);
  await withTimeout(stage.prepare(frame), GRAPHICS_LIMIT_MS, late);
}
