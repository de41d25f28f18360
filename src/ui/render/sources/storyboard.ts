// A planned video as a source of frames.
import { asRecord, isRecord } from '../../../shared/basics/records.ts';
import { captionsFrom, captionTheme } from '../../../shared/video/captions/theme.ts';
import { showsGivenTexts } from '../../../shared/video/given-text.ts';
import type { CaptionCue } from '../../../shared/video/footage/caption-lines.ts';
import { type Fades, fadesOf, lightAt } from '../../../shared/video/footage/fades.ts';
import type { VideoProject } from '../../../shared/video/project.ts';
import type { Timeline } from '../../../shared/video/timeline.ts';
import { CaptionLayer } from '../footage/caption-layer.ts';
import { lostMedia } from '../scenes/media/user-media.ts';
import type { FrameSource, Placement, SourceFacts } from './registry.ts';
import { StagePlayer } from '../stage/stage-player.ts';
import { loadStageFonts } from '../theme/load-fonts.ts';
import { buildStageTheme, digitsOf } from '../theme/stage-theme.ts';

interface StoryboardPayload {
  project: VideoProject;
  timeline: Timeline;
  /** By the id of the asset. The project's own paths lead nowhere from here. */
  assetUrls: Record<string, string>;
  /** What is said, where it is to be read. */
  subtitles?: readonly CaptionCue[];
}

/** The main process made it, so only its presence is in question. */
function isStoryboard(payload: unknown): payload is StoryboardPayload {
  const { project, timeline, assetUrls } = asRecord(payload);
  return isRecord(project) && isRecord(timeline) && isRecord(assetUrls);
}

/** Names the user's files that the video has to do without. */
async function missingMedia(
  stage: Element,
  { project, assetUrls }: StoryboardPayload,
): Promise<SourceFacts['errors']> {
  const lost = await lostMedia(stage);
  return lost.map(({ sceneId, src }) => {
    const path = project.assets.find(({ id }) => assetUrls[id] === src)?.path ?? '';
    return { sceneId, error: `${path.split(/[\\/]/).at(-1) || 'a picture or clip'} cannot be shown here` };
  });
}

export function storyboardSource(payload: unknown, { box, fps }: Placement): FrameSource {
  let player: StagePlayer | undefined;
  let fades: Fades | undefined;
  let captions: CaptionLayer | undefined;
  return {
    async load() {
      if (!isStoryboard(payload)) throw new Error('there is no storyboard to draw');
      const { project, timeline, assetUrls, subtitles = [] } = payload;
      const { style, meta } = project.storyboard;
      fades = fadesOf(style);
      const logo = style.logo?.image && assetUrls[style.logo.image];
      const options = { ...meta, digits: digitsOf(project), asWritten: showsGivenTexts(project) };
      const theme = buildStageTheme(style, { ...options, ...(logo && { logo }) }, project.brand);
      const written = { ...project.brand?.caption, position: 'bottom' as const };
      const look = captionTheme(
        buildStageTheme(style, { ...options, asWritten: true }, project.brand),
        timeline,
        written,
      );
      if (subtitles.length > 0) theme.subtitlesFrom = captionsFrom(look, timeline.height);
      const fonts = await loadStageFonts(theme);
      const stage = new StagePlayer(box, { assetUrl: (id) => assetUrls[id] ?? null });
      player = stage;
      await stage.load(project, timeline, theme);
      if (subtitles.length > 0) {
        captions = new CaptionLayer(box, look);
        captions.setLines(subtitles);
      }
      // Faces that the scenes were the first to use.
      await loadStageFonts(theme);
      return {
        totalFrames: stage.totalFrames(),
        events: stage.events(),
        errors: [...stage.errors(), ...(await missingMedia(box, payload))],
        fontsMs: fonts.ms,
        missingFonts: fonts.missing,
      };
    },
    async frame(frame) {
      if (!player) throw new Error('not loaded');
      player.setFrame(frame);
      await player.prepare(frame);
      captions?.setTime((1000 * frame) / fps);
      if (!fades) return;
      const light = lightAt(fades, (1000 * frame) / fps, (1000 * (player.totalFrames() - 1)) / fps);
      box.style.filter = light < 1 ? `brightness(${light})` : '';
    },
    destroy() {
      captions?.destroy();
      player?.destroy();
      player = undefined;
    },
  };
}
