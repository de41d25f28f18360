// One graphic of an edit, over nothing: as an export draws it, for editors that lay it over the picture themselves.
import { asRecord, isRecord } from '../../../shared/basics/records.ts';
import { type Graphics, loadGraphics, poseGraphics } from '../footage/load-graphics.ts';
import type { FootagePayload } from '../footage/overlay-storyboard.ts';
import { loadStageFonts } from '../theme/load-fonts.ts';
import { buildStageTheme } from '../theme/stage-theme.ts';
import type { FrameSource, Placement } from './registry.ts';

interface GraphicPayload extends FootagePayload {
  /** The id of the graphic. */
  only: string;
}

/** The main process made it, so only its presence is in question. */
function isGraphic(payload: unknown): payload is GraphicPayload {
  const { resolved, only } = asRecord(payload);
  return isRecord(resolved) && typeof only === 'string';
}

export function graphicSource(payload: unknown, { box }: Placement): FrameSource {
  let graphics: Graphics | undefined;
  return {
    async load() {
      if (!isGraphic(payload)) throw new Error('there is no graphic to draw');
      const { only, style, lang, dir, resolved } = payload;
      const theme = buildStageTheme(style, { lang, dir, asWritten: true });
      const fonts = await loadStageFonts(theme);
      const mode = resolved.overlays.find(({ id }) => id === only)?.mode ?? 'overlay';
      // The others stay on the stage, unseen, because a card's look depends on those before it.
      graphics = await loadGraphics(mode, payload, theme, box);
      for (const { ts, layer } of graphics?.stage.slots ?? [])
        if (ts.id !== only) layer.style.display = 'none';
      await loadStageFonts(theme);
      const errors = graphics?.errors.filter(({ sceneId }) => sceneId === only) ?? [];
      return {
        totalFrames: resolved.totalFrames,
        events: [],
        errors,
        fontsMs: fonts.ms,
        missingFonts: fonts.missing,
      };
    },
    async frame(frame) {
      await poseGraphics(graphics, frame, `the graphic did not get ready for frame ${frame}`);
    },
    destroy() {
      graphics?.stage.destroy();
      graphics = undefined;
    },
  };
}
