// Puts the graphics over a recording where they cover neither the captions nor a face, once all of it can be measured.
import { asString } from '../../../shared/basics/records.ts';
import { captionTheme } from '../../../shared/video/captions/theme.ts';
import type { ResolvedOverlay } from '../../../shared/video/footage/resolve-edl.ts';
import { resolveFormat } from '../../../shared/video/formats.ts';
import type { TemplateId } from '../../../shared/video/scenes/templates.ts';
import { setStyles } from '../drawing/elements.ts';
import { type Rect, sceneGeometry } from '../scenes/geometry.ts';
import type { StagePlayer } from '../stage/stage-player.ts';
import type { StageTheme } from '../theme/stage-theme.ts';
import { CaptionLayer } from './caption-layer.ts';
import { freePlace, roomBeside, type Surroundings, whereabouts } from './free-place.ts';
import type { FootagePayload } from './overlay-storyboard.ts';

export interface GraphicPlace {
  id: string;
  /** For a sentence: "at the top". */
  where: string;
}

/** A closing card has no other place than the free one. */
const isChosen = ({ t, slots }: ResolvedOverlay) =>
  t !== 'end_card' && !['', 'auto'].includes(asString(slots.pos));

function surroundings({ resolved, face }: FootagePayload): Surroundings {
  const { width, height } = resolved;
  const { orientation } = resolveFormat(`${width}x${height}`);
  return {
    frame: { width, height },
    area: sceneGeometry(width, height, orientation),
    ...(face && {
      face: { x: face.x * width, y: face.y * height, w: face.w * width, h: face.h * height },
    }),
  };
}

/** The graphics with the room that their texts have beside a face. */
export function withRoom(payload: FootagePayload): ResolvedOverlay[] {
  const room = roomBeside(surroundings(payload));
  return payload.resolved.overlays.map((overlay) =>
    room && overlay.t === 'title_overlay' ? { ...overlay, slots: { ...overlay.slots, room } } : overlay,
  );
}

export function arrangeGraphics(
  stage: StagePlayer,
  payload: FootagePayload,
  theme: StageTheme,
): GraphicPlace[] {
  const { resolved, captions } = payload;
  const { overlays } = resolved;
  const fixed = surroundings(payload);
  const layer = new CaptionLayer(stage.stage, captionTheme(theme, fixed.frame, captions));
  layer.setLines(captions.enabled ? resolved.captions : []);
  const places = new Map<TemplateId, Rect>();
  const placed: { overlay: ResolvedOverlay; box: Rect }[] = [];
  try {
    return stage.slots.flatMap(({ ts, layer: scene }) => {
      const overlay = overlays.find(({ id }) => id === ts.id);
      const root = scene.querySelector<HTMLElement>('.ov');
      if (!overlay || !root || overlay.t === 'progress_bar') return [];
      const usual: Rect = {
        x: root.offsetLeft,
        y: root.offsetTop,
        w: root.offsetWidth,
        h: root.offsetHeight,
      };
      const { startMs, endMs } = overlay;
      const graphics = placed
        .filter((other) => other.overlay.startMs < endMs && startMs < other.overlay.endMs)
        .map(({ box }) => box);
      const isTitle = overlay.t === 'title_overlay';
      const around = { ...fixed, captions: layer.boxWithin(startMs, endMs), graphics, isTitle };
      // Those of a kind stand in one place.
      const before = isChosen(overlay) ? undefined : places.get(overlay.t);
      const row = before && { ...usual, x: before.x, y: before.y + (before.h - usual.h) / 2 };
      const box = freePlace(row ?? usual, around, isChosen(overlay) || row !== undefined);
      places.set(overlay.t, box);
      placed.push({ overlay, box });
      setStyles(root, { left: box.x, top: box.y });
      return [{ id: overlay.id, where: whereabouts(box, around) }];
    });
  } finally {
    layer.destroy();
  }
}
