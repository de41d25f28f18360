// Graphics over footage are drawn as the scenes of a planned video, each at its own place on the timeline.
import { fnv1a } from '../../../shared/text/hash.ts';
import type { ResolvedEdl, ResolvedOverlay } from '../../../shared/video/footage/resolve-edl.ts';
import type { CaptionPrefs } from '../../../shared/video/captions/preferences.ts';
import type { Fades } from '../../../shared/video/footage/fades.ts';
import type { Box, FootageSource, Reframe } from '../../../shared/video/footage/edl.ts';
import type { FormatId } from '../../../shared/video/formats.ts';
import type { VideoProject } from '../../../shared/video/project.ts';
import type { SlotValues } from '../../../shared/video/scenes/slots.ts';
import type { TemplateId } from '../../../shared/video/scenes/templates.ts';
import { STORYBOARD_VERSION, type StoryboardStyle } from '../../../shared/video/storyboard.ts';
import type { Timeline } from '../../../shared/video/timeline.ts';

/** What the main process hands over to have an edit of footage drawn. */
export interface FootagePayload {
  resolved: ResolvedEdl;
  sources: (Pick<FootageSource, 'id' | 'width' | 'height' | 'fps' | 'turn'> & {
    url: string;
    name: string;
  })[];
  style: Pick<StoryboardStyle, 'preset' | 'mode' | 'seed'>;
  lang: string;
  dir: 'ltr' | 'rtl';
  captions: CaptionPrefs & { enabled: boolean };
  reframeMode: Reframe['mode'];
  fades?: Fades;
  /** The addresses of the pictures that graphics have, by the ids of these. */
  pictures?: Readonly<Record<string, string>>;
  /** In shares of the frame. */
  face?: Box;
  /** The other faces that are seen beside it. */
  others?: readonly Box[];
  /** Who is seen as the video goes on, in time order. Empty where nobody was looked for. */
  seen?: readonly { ms: number; faces: readonly Box[] }[];
  /** How much there is to see behind the texts of a kind: parts of the frame, row by row, from 0 to 1. */
  detail?: Readonly<Partial<Record<TemplateId, readonly (readonly number[])[]>>>;
  /** The colour of a closing page. */
  closingGround?: string;
  name: string;
  format: FormatId;
  /** False leaves the captions out of the picture. */
  burnCaptions?: boolean;
}

const ENTRANCES = ['bottom', 'left', 'right'] as const;

/** A number over a recording is what is to be seen, so it is drawn large, and made smaller where it has no room. */
const LARGE: Partial<Record<TemplateId, string>> = { stat_callout: 'big_center' };

/** A closing card that has the picture to itself is the ending of a planned video. */
const templateOf = ({ t, mode }: ResolvedOverlay): TemplateId =>
  t === 'end_card' && mode === 'card' ? 'cta_outro' : t;

/** The logo of a closing card stands there as that of a planned video does. */
const textsOf = ({ image: _logo, ...texts }: SlotValues): SlotValues => texts;

const withPicture = ({ id, slots }: ResolvedOverlay): SlotValues =>
  slots.image ? { ...slots, image: id } : slots;

export function overlayStoryboard(
  { resolved, style, lang, dir, name, format, closingGround }: FootagePayload,
  overlays: readonly ResolvedOverlay[],
  idPrefix: string,
): { project: VideoProject; timeline: Timeline } {
  const { fps, width, height, totalFrames, durationMs } = resolved;
  const project: VideoProject = {
    id: idPrefix,
    createdAt: 0,
    request: '',
    storyboard: {
      v: STORYBOARD_VERSION,
      meta: {
        title: name,
        lang,
        dir,
        format,
        target_sec: durationMs / 1000,
        shape: 'story',
        arc: '',
        overflow: 'none',
      },
      style: { ...style, energy: 2, alts: [] },
      scenes: overlays.map((overlay) => ({
        id: overlay.id,
        t: templateOf(overlay),
        p: 2,
        slots: overlay.t === 'end_card' ? textsOf(overlay.slots) : withPicture(overlay),
        src: [],
        ...(closingGround && overlay.t === 'end_card' && { ground: closingGround }),
      })),
    },
    facts: [],
    assets: [],
    source: { kind: 'media', digested: false },
    brand: null,
    dir: '',
  };
  const scenes = overlays.map((overlay, index) => {
    const { id, variant = LARGE[overlay.t] ?? '', startFrame, frames } = overlay;
    // The same look from export to export.
    const seed = fnv1a(`${idPrefix}:${id}`);
    const entrance = ENTRANCES[seed % ENTRANCES.length] ?? 'bottom';
    const variation = { variant, entrance, watermark: 'br' as const, seed };
    return { id, t: templateOf(overlay), index, start: startFrame, dur: frames, crossIn: 0, variation };
  });
  return { project, timeline: { fps, width, height, totalFrames, scenes, notes: [] } };
}
