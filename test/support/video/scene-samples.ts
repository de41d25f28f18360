// Storyboards for looking at the scenes: each template with believable content, and with as much as it allows.
import { type FormatId, resolveFormat } from '../../../src/shared/video/formats.ts';
import type { VideoProject } from '../../../src/shared/video/project.ts';
import type { SlotSpec, SlotValue, SlotValues } from '../../../src/shared/video/scenes/slots.ts';
import { TEMPLATE_DEFS, TEMPLATE_IDS, type TemplateId } from '../../../src/shared/video/scenes/templates.ts';
import type { StoryboardStyle } from '../../../src/shared/video/storyboard.ts';
import type { SceneVariation, Timeline } from '../../../src/shared/video/timeline.ts';

export const SAMPLE_LANGUAGES = ['en', 'ar'] as const;
export type SampleLanguage = (typeof SAMPLE_LANGUAGES)[number];

/** Real words, the long ones of each kind among them. */
const WORDS: Readonly<Record<SampleLanguage, { long: string[]; text: string }>> = {
  en: {
    long: [
      'Interoperability',
      'Telecommunications',
      'Entrepreneurship',
      'Recommendations',
      'Responsibilities',
    ],
    text: `Customers who finish the guided setup on their first day stay twice as long and tell their colleagues
      about everything they managed to get done before lunch because nothing was in their way`,
  },
  ar: {
    long: ['الاستراتيجيات', 'والمستلزمات', 'للاستثمارات', 'المسؤوليات', 'والاستشارات'],
    text: `العملاء الذين يكملون الإعداد في يومهم الأول يبقون معنا ضعف المدة ويخبرون زملاءهم بكل ما أنجزوه
      قبل الظهر لأن شيئا لم يقف في طريقهم طوال الأسبوع`,
  },
};
const LARGE_NUMBER = 1_200_000_000;
const ONE_WORD = 18;

/** As many whole words as fit, beginning at another one for each place. */
function longText(max: number, lang: SampleLanguage, place: number): string {
  const { long, text } = WORDS[lang];
  const single = long[place % long.length] ?? '';
  if (max <= ONE_WORD && single.length <= max && place % 2 === 0) return single;
  const words = text.split(/\s+/);
  let filled = '';
  for (let index = place * 3; ; index++) {
    const next = `${filled} ${words[index % words.length]}`.trim();
    if (next.length > max) return filled || single.slice(0, max);
    filled = next;
  }
}

function longest(spec: SlotSpec, lang: SampleLanguage, place: number): SlotValue {
  switch (spec.kind) {
    case 'text':
      return spec.max <= 6
        ? spec.max < 6
          ? 'US$'
          : '2026/Q'
        : longText(spec.longest ?? spec.max, lang, place);
    case 'list':
      return Array.from({ length: spec.max }, (_, index) => longest(spec.of, lang, place + index));
    case 'group':
      return longestSlots(spec.fields, lang, place);
    case 'number':
      return LARGE_NUMBER;
    case 'int':
      return spec.max ?? 999;
    case 'icon':
      return 'rocket';
    case 'asset':
      return spec.media;
    default:
      return '';
  }
}

function longestSlots(
  specs: Readonly<Record<string, SlotSpec>>,
  lang: SampleLanguage,
  place = 0,
): SlotValues {
  return Object.fromEntries(
    Object.entries(specs).map(([name, spec], index) => [name, longest(spec, lang, place + index)]),
  );
}

export function longestScene(t: TemplateId, lang: SampleLanguage): SlotValues {
  const slots = longestSlots(TEMPLATE_DEFS[t].slots, lang);
  if (t === 'callout') return { ...slots, x: 0.7, y: 0.6, w: 0.2, h: 0.12 };
  if (t === 'clip') return { ...slots, from: 0, to: 4 };
  if (t === 'caption') return { words: timedWords(longText(140, lang, 0).split(' ').slice(0, 16)) };
  if (t === 'progress_bar') {
    const chapters = Array.from({ length: 8 }, (_, index) => ({
      label: longText(16, lang, index),
      at: index / 8,
    }));
    return { ...slots, chapters };
  }
  return slots;
}

function timedWords(words: readonly string[]): SlotValues[] {
  return words.map((w, index) => ({ w, s: 0.3 * index, e: 0.3 * index + 0.28 }));
}

/** One scene, with nothing before or after it. */
export interface SampleScene {
  t: TemplateId;
  slots: SlotValues;
  ground?: string;
  variation?: Partial<SceneVariation>;
  /** In frames. */
  dur?: number;
}

export interface SampleVideo {
  scenes: readonly SampleScene[];
  lang?: SampleLanguage;
  format?: FormatId;
  style?: Partial<StoryboardStyle>;
  fps?: number;
  /** In frames. */
  crossIn?: number;
}

export const SAMPLE_SECONDS = 8;

/** Lays the scenes one after another. */
export function sampleVideo({
  scenes,
  lang = 'en',
  format = '9:16',
  style = {},
  fps = 30,
  crossIn = 0,
}: SampleVideo): { project: VideoProject; timeline: Timeline } {
  const { width, height } = resolveFormat(format);
  let end = 0;
  const laid = scenes.map(({ t, variation, dur = SAMPLE_SECONDS * fps }, index) => {
    const overlap = index > 0 ? crossIn : 0;
    const start = end - overlap;
    end = start + dur;
    const varied: SceneVariation = {
      variant: '',
      entrance: 'bottom',
      watermark: 'br',
      seed: 11 + index,
      ...variation,
    };
    return { id: `s${index + 1}`, t, index, start, dur, crossIn: overlap, variation: varied };
  });
  const project: VideoProject = {
    id: 'sample',
    createdAt: 0,
    request: '',
    storyboard: {
      v: 1,
      meta: {
        title: 'Sample',
        lang,
        dir: lang === 'ar' ? 'rtl' : 'ltr',
        format,
        target_sec: end / fps,
        shape: 'story',
        arc: '',
        overflow: 'none',
      },
      style: { preset: 'glossy_grid', mode: 'light', seed: null, energy: 2, alts: [], ...style },
      scenes: scenes.map(({ t, slots, ground }, index) => ({
        id: `s${index + 1}`,
        t,
        p: 2,
        slots,
        ground,
        src: [],
      })),
    },
    facts: [],
    assets: [],
    source: { kind: 'prompt', digested: false },
    brand: null,
    dir: '',
  };
  return { project, timeline: { fps, width, height, totalFrames: end, scenes: laid, notes: [] } };
}

/** Every layout of every template, or of some. */
export function allVariants(wanted: readonly string[] = []): { t: TemplateId; variant: string }[] {
  const templates = TEMPLATE_IDS.filter((id) => wanted.length === 0 || wanted.includes(id));
  return templates.flatMap((t) => TEMPLATE_DEFS[t].variants.map((variant) => ({ t, variant })));
}
