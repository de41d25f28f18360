// The scenes of generated videos, drawn by the built page in a real browser.
import { expect, test as base, type Page } from '@playwright/test';
import { findChromium } from '../../../src/platform/installed-chromium.ts';
import { NAMED_FORMATS, resolveFormat } from '../../../src/shared/video/formats.ts';
import { TEMPLATE_DEFS, TEMPLATE_IDS } from '../../../src/shared/video/scenes/templates.ts';
import { LOGO_CORNERS, PRESET_IDS } from '../../../src/shared/video/storyboard.ts';
import { ffmpeg } from '../../support/video/ffmpeg.ts';
import { clipAddress, photograph } from '../../support/video/pictures.ts';
import { SAMPLE_CONTENT } from '../../support/video/sample-content.ts';
import {
  allVariants,
  longestScene,
  SAMPLE_LANGUAGES,
  SAMPLE_SECONDS,
  type SampleScene,
  type SampleVideo,
  sampleVideo,
} from '../../support/video/scene-samples.ts';
import { findTextFaults } from '../../support/video/stage-faults.ts';
import {
  buildStagePage,
  openStagePage,
  showFrame,
  showStage,
  type StageFiles,
} from '../../support/video/stage-page.ts';

const test = base.extend<{ stage: Page }, { files: StageFiles }>({
  files: [async ({}, use) => use(await buildStagePage()), { scope: 'worker' }],
  stage: async ({ page, files }, use) => {
    await openStagePage(page, files);
    await use(page);
  },
});
test.use({ launchOptions: { executablePath: findChromium() } });

const SMALL = '480x854';
const SCENE_FRAMES = 30 * SAMPLE_SECONDS;
/** In frames of a scene: everything has entered, and nothing has begun to leave. */
const SETTLED = 150;

const photo = photograph('light', 400, 400);

/** How many pixels of two pictures differ by more than the smoothing of an edge. */
async function differingPixels(page: Page, first: Buffer, second: Buffer): Promise<number> {
  if (first.equals(second)) return 0;
  const addresses = [first, second].map((picture) => `data:image/png;base64,${picture.toString('base64')}`);
  return page.evaluate(async (urls) => {
    const [one, other] = await Promise.all(
      urls.map(async (url) => {
        const image = new Image();
        image.src = url;
        await image.decode();
        const canvas = new OffscreenCanvas(image.width, image.height);
        const brush = canvas.getContext('2d');
        brush?.drawImage(image, 0, 0);
        return brush?.getImageData(0, 0, image.width, image.height).data ?? new Uint8ClampedArray();
      }),
    );
    let differing = 0;
    one?.forEach((value, at) => {
      if (Math.abs(value - (other?.[at] ?? 0)) > 48) differing++;
    });
    return differing;
  }, addresses);
}

for (const format of NAMED_FORMATS) {
  for (const lang of SAMPLE_LANGUAGES) {
    test(`every layout holds the longest texts, in ${format} and "${lang}"`, async ({ stage }) => {
      const variants = allVariants();
      const scenes = variants.map(({ t, variant }) => ({
        t,
        slots: longestScene(t, lang),
        variation: { variant },
      }));
      const { width, height } = resolveFormat(format);
      await stage.setViewportSize({ width, height });
      const video = sampleVideo({ scenes, lang, format });
      const report = await showStage(stage, { ...video, assetUrls: { image: photo } });
      expect(report).toMatchObject({ errors: [], overflows: [], missingFonts: [] });
      for (const [index, { t, variant }] of variants.entries()) {
        await showFrame(stage, index * SCENE_FRAMES + SETTLED);
        expect.soft(await findTextFaults(stage), `${t} ${variant}`).toEqual([]);
      }
    });
  }
}

test("the longest texts have room below and beside the user's large pictures", async ({ stage }) => {
  const templates = ['hook_headline', 'image_focus', 'cta_outro'] as const;
  const shapes = [
    { width: 1600, height: 1067, subject: [0.3, 0.7] as const },
    { width: 1200, height: 1800 },
  ];
  for (const format of NAMED_FORMATS) {
    const frame = resolveFormat(format);
    await stage.setViewportSize({ width: frame.width, height: frame.height });
    for (const [index, { subject, ...size }] of shapes.entries()) {
      const lang = SAMPLE_LANGUAGES[index] ?? 'en';
      const scenes = templates.map((t) => ({ t, slots: longestScene(t, lang) }));
      const { project, timeline } = sampleVideo({ scenes, lang, format });
      if (subject) project.storyboard.meta.subjects = { image: subject };
      const asset = { id: 'image', kind: 'image' as const, path: '', label: 'A loaf', ...size };
      const assetUrls = { image: photograph('light', size.width, size.height) };
      const report = await showStage(stage, {
        project: { ...project, assets: [asset] },
        timeline,
        assetUrls,
      });
      expect.soft(report, `${format} ${lang}`).toMatchObject({ errors: [], overflows: [] });
      for (const [at, t] of templates.entries()) {
        await showFrame(stage, at * SCENE_FRAMES + SETTLED);
        expect.soft(await findTextFaults(stage), `${t} in ${format}, ${lang}`).toEqual([]);
        const textsOnPicture = await stage.evaluate(
          (scene) => {
            const rectOf = (element: Element) => element.getBoundingClientRect();
            const picture = document.querySelector(`[data-scene=${scene}] .media`)?.parentElement;
            const { left = 0, right = 0, top = 0, bottom = 0 } = picture ? rectOf(picture) : {};
            return Array.from(document.querySelectorAll(`[data-scene=${scene}] [data-slot]`), rectOf).filter(
              (text) => text.left < right && text.right > left && text.top < bottom - 1 && text.bottom > top,
            ).length;
          },
          `s${at + 1}`,
        );
        expect.soft(textsOnPicture, `${t} in ${format}, ${lang}`).toBe(0);
      }
    }
  }
});

test('a frame looks the same whatever was drawn before it', async ({ stage, context, files }) => {
  const film = clipAddress('testsrc=s=320x180:r=30:d=5');
  const scenes = TEMPLATE_IDS.map((t) => ({ t, slots: SAMPLE_CONTENT.en[t] }));
  const load = { ...sampleVideo({ scenes, format: SMALL }), assetUrls: { photo, film } };
  const other = await context.newPage();
  await openStagePage(other, files);
  for (const page of [stage, other]) {
    await page.setViewportSize({ width: 480, height: 854 });
    await showStage(page, load);
  }
  const pictureOf = async (page: Page, frame: number) => {
    await showFrame(page, frame);
    return page.screenshot();
  };
  for (const [index, t] of TEMPLATE_IDS.entries()) {
    // Half-way through the entrance, where most is moving.
    const frame = index * SCENE_FRAMES + 20;
    const first = await pictureOf(stage, frame);
    await showFrame(stage, frame + 140);
    const again = await pictureOf(stage, frame);
    await showFrame(other, frame + 60);
    const elsewhere = await pictureOf(other, frame);
    expect.soft(await differingPixels(stage, first, again), `${t} after later frames`).toBeLessThan(40);
    expect.soft(await differingPixels(stage, first, elsewhere), `${t} on another page`).toBeLessThan(40);
  }
});

test('a transparent stage leaves the picture around its graphics clear in every look', async ({ stage }) => {
  await stage.setViewportSize({ width: 480, height: 854 });
  const scenes = (['stat_callout', 'lower_third'] as const).map((t) => ({ t, slots: SAMPLE_CONTENT.en[t] }));
  for (const preset of PRESET_IDS) {
    const video = sampleVideo({ scenes, format: SMALL, style: { preset } });
    await showStage(stage, { ...video, transparent: true });
    // The second scene of a stage may have a background of its own.
    await showFrame(stage, SCENE_FRAMES + SETTLED);
    const picture = await stage.screenshot({ omitBackground: true });
    const alphas = await stage.evaluate(
      async (url) => {
        const image = new Image();
        image.src = url;
        await image.decode();
        const brush = new OffscreenCanvas(image.width, image.height).getContext('2d');
        brush?.drawImage(image, 0, 0);
        const alphaAt = (x: number, y: number) => brush?.getImageData(x, y, 1, 1).data[3];
        return { corner: alphaAt(4, 4), middle: alphaAt(240, 300), graphic: alphaAt(70, 705) };
      },
      `data:image/png;base64,${picture.toString('base64')}`,
    );
    expect.soft(alphas, preset).toMatchObject({ corner: 0, middle: 0 });
    expect.soft(alphas.graphic, preset).toBeGreaterThan(200);
  }
});

test('Arabic joins in its own face, mirrors what reads, and leaves numbers and trends alone', async ({
  stage,
}) => {
  const { hook_headline: headline, line_chart: chart, stat, timeline } = SAMPLE_CONTENT.ar;
  const scenes = [
    { t: 'hook_headline' as const, slots: headline, variation: { variant: 'stacked' } },
    { t: 'stat' as const, slots: { ...stat, value: 12500 } },
    { t: 'line_chart' as const, slots: chart },
    { t: 'timeline' as const, slots: timeline },
  ];
  const faces = {
    glossy_grid: /Readex/,
    midnight: /Readex/,
    clean_product: /Plex Sans Arabic/,
    bold_pop: /Cairo/,
    terminal_finance: /Plex Sans Arabic/,
    warm_story: /Amiri/,
  };
  const session = await stage.context().newCDPSession(stage);
  await session.send('DOM.enable');
  await session.send('CSS.enable');
  for (const preset of PRESET_IDS) {
    const video = sampleVideo({ scenes, lang: 'ar', format: '16:9', style: { preset } });
    await showStage(stage, { ...video, brand: { digits: 'eastern' } });
    await showFrame(stage, SETTLED);
    const { root } = await session.send('DOM.getDocument');
    const { nodeId } = await session.send('DOM.querySelector', {
      nodeId: root.nodeId,
      selector: '.t-caps .w:not(.accw)',
    });
    const { fonts } = await session.send('CSS.getPlatformFontsForNode', { nodeId });
    expect
      .soft(
        fonts.map(({ familyName }) => familyName),
        preset,
      )
      .toEqual([expect.stringMatching(faces[preset])]);
  }
  const facts = await stage.evaluate(() => {
    const leftOf = (selector: string, index: number) =>
      document.querySelectorAll(selector).item(index).getBoundingClientRect().left;
    const word = document.querySelector('.t-caps .w');
    return {
      spacing: word && getComputedStyle(word).letterSpacing,
      count: document.querySelector('.tpl-stat .numblk')?.textContent,
      eventsRunLeft: leftOf('.tpl-timeline .round', 0) > leftOf('.tpl-timeline .round', 1),
      monthsRunRight:
        leftOf('.tpl-line_chart .t-lbl:not(.num-ltr)', 0) < leftOf('.tpl-line_chart .t-lbl:not(.num-ltr)', 1),
    };
  });
  expect(facts).toEqual({
    spacing: 'normal',
    count: '١٢٬٥٠٠%',
    eventsRunLeft: true,
    monthsRunRight: true,
  });
});

test('only a large number counts up over a recording', async ({ stage }) => {
  const values = [7, 12_000];
  const scenes = values.map((value): SampleScene => ({ t: 'stat_callout', slots: { value, label: 'sold' } }));
  await showStage(stage, { ...sampleVideo({ scenes, format: SMALL }), transparent: true });
  const numberAt = async (scene: number, frame: number) => {
    await showFrame(stage, scene * SCENE_FRAMES + frame);
    return stage.locator('.tpl-stat_callout .numblk').nth(scene).textContent();
  };
  expect([await numberAt(0, 12), await numberAt(0, SETTLED)]).toEqual(['7', '7']);
  expect(await numberAt(1, 12)).not.toBe('12,000');
  expect(await numberAt(1, SETTLED)).toBe('12,000');
});

test('a clip shows the frame of its moment, and damaged media hold nothing up', async ({ stage }) => {
  // Each frame is a little brighter than the one before.
  const film = clipAddress("nullsrc=s=320x180:r=30:d=2,geq=lum='20+3*N':cb=128:cr=128", '-crf', '4');
  const clip = (video: string): SampleScene => ({ t: 'clip', slots: { video, from: 0.5, to: 2 } });
  const scenes: SampleScene[] = [
    clip('film'),
    clip('damaged'),
    clip('missing'),
    { t: 'image_focus', slots: { image: 'damaged', caption: 'A tray' } },
    { t: 'product_hero', slots: { name: 'Box', image: 'damaged', features: ['One', 'Two'] } },
  ];
  const damaged = 'data:video/mp4;base64,AAAA';
  const report = await showStage(stage, {
    ...sampleVideo({ scenes, format: SMALL }),
    assetUrls: { film, damaged },
  });
  expect(report.errors).toEqual([]);

  const frameShown = async (frame: number) => {
    await showFrame(stage, frame);
    return stage.evaluate(() => {
      const picture = document.querySelector<HTMLCanvasElement>('canvas.media');
      const brush = new OffscreenCanvas(1, 1).getContext('2d');
      if (!picture || !brush) return -1;
      brush.drawImage(picture, 0, 0, 1, 1);
      const [red = 0] = brush.getImageData(0, 0, 1, 1).data;
      // From full range back to the range of a video.
      return Math.round(((red * 219) / 255 + 16 - 20) / 3);
    });
  };
  expect([await frameShown(0), await frameShown(31), await frameShown(7), await frameShown(8)]).toEqual([
    15, 46, 22, 23,
  ]);
  for (const index of scenes.keys()) await showFrame(stage, index * SCENE_FRAMES + SETTLED);
});

test('labels can be read on a phone, few bars or many', async ({ stage }) => {
  const bars = ['September', 'October', 'November', 'December', 'January', 'February', 'March'];
  const chart = (count: number): SampleScene => ({
    t: 'bar_chart',
    slots: { title: 'Sold', bars: bars.slice(0, count).map((label, value) => ({ label, value })) },
    variation: { variant: 'vertical' },
  });
  const report = await showStage(stage, sampleVideo({ scenes: [chart(3), chart(7)], format: '16:9' }));
  expect(report).toMatchObject({ errors: [], overflows: [] });
  const sizes = await stage.evaluate(() =>
    Array.from(document.querySelectorAll<HTMLElement>('[data-slot$=".label"]'), ({ style }) =>
      Number.parseFloat(style.fontSize),
    ),
  );
  // A phone that is held upright shows the 1920 pixels in 390 points.
  expect(sizes).toHaveLength(10);
  expect((Math.min(...sizes) * 390) / 1920).toBeGreaterThan(7.9);
});

test('each layout that a plan may choose has a picture of its own', async ({ stage }) => {
  const film = clipAddress('color=c=gray:s=640x360:r=30:d=1');
  const assets = [{ id: 'film', kind: 'video' as const, path: '', label: '', width: 640, height: 360 }];
  await stage.setViewportSize({ width: 854, height: 480 });
  for (const t of TEMPLATE_IDS) {
    // A card holds only the texts of a product, and few points need no second column.
    const { image: _image, ...content } = SAMPLE_CONTENT.en[t];
    const slots = t === 'bullets' ? { ...content, points: ['Bake', 'Cool', 'Wrap', 'Send'] } : content;
    const { variants } = TEMPLATE_DEFS[t];
    const looks = new Set<string>();
    for (const variant of variants) {
      // The first scene of a video has come before it begins.
      const first: SampleScene = { t: 'figure', slots: { value: 1 } };
      const scenes = [first, { t, slots, variation: { variant, isPinned: true as const } }];
      const { project, timeline } = sampleVideo({ scenes, format: '854x480' });
      await showStage(stage, { project: { ...project, assets }, timeline, assetUrls: { film } });
      const pictures: string[] = [];
      // Some differ only in how they come.
      for (const frame of [15, SETTLED]) {
        await showFrame(stage, SCENE_FRAMES + frame);
        pictures.push((await stage.screenshot()).toString('base64'));
      }
      looks.add(pictures.join());
    }
    expect.soft(looks.size, t).toBe(variants.length);
  }
});

test('a clip is as large with a text as without, and the text keeps off its face', async ({ stage }) => {
  const film = clipAddress('color=c=gray:s=360x640:r=30:d=1');
  const face = { x: 0.2, y: 0.62, w: 0.6, h: 0.3 };
  const asset = { kind: 'video' as const, path: '', label: '', face };
  const assets = [
    { ...asset, id: 'tall', width: 360, height: 640 },
    { ...asset, id: 'wide', width: 640, height: 360 },
  ];
  const clip = (video: string, slots = {}): SampleScene => ({ t: 'clip', slots: { video, to: 1, ...slots } });
  const scenes = ['tall', 'wide'].flatMap((id) => [clip(id), clip(id, { caption: 'Salma Awad, painter' })]);
  for (const format of ['9:16', '16:9', '1:1'] as const) {
    const { project, timeline } = sampleVideo({ scenes, format });
    const video = { project: { ...project, assets }, timeline, assetUrls: { tall: film, wide: film } };
    expect(await showStage(stage, video)).toMatchObject({ errors: [], overflows: [] });
    const boxes = (parts: string) =>
      stage.evaluate(
        (selector) => Array.from(document.querySelectorAll(selector), (each) => each.getBoundingClientRect()),
        parts,
      );
    const [tall, namedTall, wide, namedWide] = await boxes('canvas.media');
    expect([namedTall, namedWide]).toEqual([tall, wide]);
    // What a clip leaves of the stage shows it too.
    const isWhole = (clip = tall!) => clip.width >= timeline.width && clip.height >= timeline.height;
    expect(await boxes('.vs-scene > canvas')).toHaveLength(
      2 * [tall, wide].filter((clip) => !isWhole(clip)).length,
    );
    const plates = await boxes('.ov-panel');
    for (const [at, picture] of [tall!, wide!].entries()) {
      const [top, bottom] = [face.y, face.y + face.h].map((share) => picture.top + share * picture.height);
      const [left, right] = [face.x, face.x + face.w].map((share) => picture.left + share * picture.width);
      const plate = plates[at]!;
      const isFree = plate.bottom < top! || plate.top > bottom! || plate.right < left! || plate.left > right!;
      expect([format, at, isFree]).toEqual([format, at, true]);
    }
  }
});

test('a picture that was asked to fill the page has its text on it, where least is to be seen', async ({
  stage,
}) => {
  const halves = (busy: 'top' | 'bottom') => {
    const sources = '-f lavfi -i color=c=white:s=640x320 -f lavfi -i testsrc2=s=640x320'.split(' ');
    const stacked = busy === 'top' ? '[1][0]vstack' : '[0][1]vstack';
    const asPng = '-frames:v 1 -c:v png -f image2pipe -'.split(' ');
    const png = ffmpeg(...sources, '-filter_complex', stacked, ...asPng);
    return `data:image/png;base64,${png.toString('base64')}`;
  };
  const scenes = ['top', 'bottom', 'named'].map((image): SampleScene => ({
    t: 'image_focus',
    slots: { image, caption: 'Boil the water' },
    variation: { variant: 'full_bleed', isPinned: true },
  }));
  const { project, timeline } = sampleVideo({ scenes });
  const assets = ['top', 'bottom', 'named'].map((id) => ({
    id,
    kind: 'image' as const,
    path: '',
    label: '',
    width: 640,
    height: 640,
  }));
  project.storyboard.meta.subjects = { named: [0, 0.9] };
  const assetUrls = { top: halves('top'), bottom: halves('bottom'), named: halves('bottom') };
  await showStage(stage, { project: { ...project, assets }, timeline, assetUrls });
  const { width, height } = timeline;
  const places = await stage.evaluate(() =>
    Array.from(document.querySelectorAll('.vs-scene'), (scene) => {
      const [picture, text] = ['.media', '[data-slot=caption]'].map((part) => {
        const { x, y, width, height } = scene.querySelector(part)!.parentElement!.getBoundingClientRect();
        return { x, y, width, height };
      });
      return { picture: picture!, text: text! };
    }),
  );
  const [calmBelow, calmAbove, named] = places;
  const page = { x: 0, y: 0, width, height };
  expect([calmBelow?.picture, calmAbove?.picture]).toEqual([page, page]);
  expect(calmBelow?.text.y).toBeGreaterThan(height / 2);
  expect(calmAbove?.text.y).toBeLessThan(height / 4);
  // Nothing that matters is cut off.
  expect(named?.picture.height).toBeLessThan(0.65 * height);
});

test('a recording that goes on in another scene keeps its size, and its name stays in its place', async ({
  stage,
}) => {
  const film = clipAddress('color=c=gray:s=640x360:r=30:d=1');
  const clip = (from: number, variant: string, slots = {}): SampleScene => ({
    t: 'clip',
    slots: { video: 'film', from, to: from + 2, caption: 'Salma', ...slots },
    variation: { variant, isPinned: true },
    dur: 60,
  });
  const recording = { id: 'film', kind: 'video' as const, path: '', label: '', width: 640, height: 360 };
  const tall = { id: 'tall', kind: 'image' as const, path: '', label: '', width: 400, height: 600 };
  for (const parts of [
    [clip(0, 'full_bleed'), clip(2, 'full_bleed')],
    [clip(0, 'framed'), clip(2, 'framed')],
    [clip(0, 'framed', { picture: 'tall', picture_to: 1 }), clip(2, 'framed')],
  ]) {
    const { project, timeline } = sampleVideo({ scenes: parts });
    const scenes = timeline.scenes.map((scene, at) =>
      at > 0 ? { ...scene, isSameTake: true as const } : scene,
    );
    await showStage(stage, {
      project: { ...project, assets: [recording, tall] },
      timeline: { ...timeline, scenes },
      assetUrls: { film, tall: photo },
    });
    const placesAt = async (frame: number, scene: string) => {
      await showFrame(stage, frame);
      const shown = ['canvas.media', '[data-slot=caption]'].map((part) =>
        stage.locator(`[data-scene=${scene}] ${part}`).boundingBox(),
      );
      return Promise.all(shown);
    };
    expect(await placesAt(60, 's2')).toEqual(await placesAt(59, 's1'));
  }
});

test('points are numbered where the template says so or the brand kit asks for it', async ({ stage }) => {
  const points = ['Saturday, 9 January', '8 pm', '14 Mill Lane'];
  const scene = (variation: SampleScene['variation']): SampleScene => ({
    t: 'bullets',
    slots: { title: 'Costume party', points },
    variation: { variant: 'numbered_cards', ...variation },
  });
  await showStage(stage, sampleVideo({ scenes: [scene({}), scene({ isPinned: true })] }));
  const numbers = (id: string) => stage.locator(`[data-scene=${id}] .t-num`).allTextContents();
  expect([await numbers('s1'), await numbers('s2')]).toEqual([[], ['01', '02', '03']]);
});

test('prices stand at the end of their lines, or all of them whole below', async ({ stage }) => {
  const list = (...points: string[]): SampleScene => ({
    t: 'bullets',
    slots: { title: 'Boat hire', points },
  });
  const scenes = [
    list('1 hour: £12', 'Half day: £30', 'Whole day: £50'),
    list('Mon to Fri: 8 am to 6 pm', 'Saturday: 9 am to 1 pm', 'Sunday: closed'),
    list('Bring: a towel and water', 'Rule one: no phones at all'),
  ];
  await showStage(stage, sampleVideo({ scenes }));
  const places = await stage.evaluate(() =>
    Array.from(document.querySelectorAll('.vs-scene'), (scene) =>
      Array.from(scene.querySelectorAll('.t-point'), (point) => {
        const [name, price] = Array.from(point.children, (part) => part.getBoundingClientRect());
        if (!name || !price) return 'as written';
        if (price.top >= name.bottom - 1) return 'below';
        return Math.abs(price.right - point.getBoundingClientRect().right) < 2 ? 'at the end' : 'beside';
      }),
    ),
  );
  expect(places.map((points) => [...new Set(points)])).toEqual([['at the end'], ['below'], ['as written']]);
});

test('a GIF shows the picture of its moment, in whichever order the frames are drawn', async ({ stage }) => {
  // Each picture lasts 0.2 s, and is a little brighter than the one before.
  const source = "nullsrc=s=64x64:r=5:d=2,geq=lum='40+20*N':cb=128:cr=128";
  const gif = ffmpeg('-f', 'lavfi', '-i', source, '-f', 'gif', '-').toString('base64');
  const scenes: SampleScene[] = [{ t: 'image_focus', slots: { image: 'gif', caption: 'A tray' } }];
  await showStage(stage, {
    ...sampleVideo({ scenes, format: SMALL }),
    assetUrls: { gif: `data:image/gif;base64,${gif}` },
  });
  const pictureShown = async (frame: number) => {
    await showFrame(stage, frame);
    return stage.evaluate(() => {
      const image = document.querySelector<HTMLImageElement>('img.media');
      const brush = new OffscreenCanvas(1, 1).getContext('2d');
      if (!image || !brush) return -1;
      brush.drawImage(image, 0, 0, 1, 1);
      const [red = 0] = brush.getImageData(0, 0, 1, 1).data;
      return Math.round(((red * 219) / 255 + 16 - 40) / 20);
    });
  };
  const shown: number[] = [];
  for (const frame of [33, 9, 15, 69]) shown.push(await pictureShown(frame));
  expect(shown).toEqual([5, 1, 2, 1]);
});

test('scenes cross over, lines rise from nothing, and slots are only text', async ({ stage }) => {
  const headline = '<img src=x> & <b>bold</b> moves';
  const scenes: SampleScene[] = [
    { t: 'hook_headline', slots: { headline }, dur: 60 },
    { t: 'title_card', slots: { title: 'The second of them' }, dur: 60 },
    { t: 'line_chart', slots: { title: 'Small', points: [0.01, 0.02, 0.04] }, dur: 60 },
    { t: 'process_steps', slots: { title: 'None', steps: [] }, dur: 60 },
  ];
  const video = sampleVideo({ scenes, format: SMALL, crossIn: 12 });
  const { errors, overflows } = await showStage(stage, video);
  expect(errors).toEqual([{ sceneId: 's4', error: 'there are no steps' }]);
  expect(overflows).toEqual([{ sceneId: 's4', overflows: ['build'], minFont: 0 }]);

  const layers = async (frame: number) => {
    await showFrame(stage, frame);
    return stage.evaluate(() =>
      Array.from(document.querySelectorAll<HTMLElement>('.vs-scene'), ({ style }) =>
        style.visibility === 'hidden' ? null : Number(style.opacity),
      ).slice(0, 2),
    );
  };
  expect(await layers(47)).toEqual([1, null]);
  expect(await layers(48 + 5)).toEqual([expect.closeTo(0.56, 1), 0]);
  expect(await layers(48 + 6)).toEqual([expect.any(Number), expect.closeTo(0.25, 1)]);
  expect(await layers(48 + 7)).toEqual([null, expect.any(Number)]);

  const page = await stage.evaluate(() => {
    const { player } = globalThis;
    player?.setFrame(0);
    const [line] = document.querySelectorAll<HTMLElement>('.ln');
    const mask = line?.parentElement;
    const isHidden = line?.style.visibility === 'hidden';
    const startsBelow =
      line && mask && line.getBoundingClientRect().top >= mask.getBoundingClientRect().bottom;
    return {
      isHidden,
      startsBelow,
      images: document.querySelectorAll('.vs-scene img, .vs-scene b').length,
      headline: document.querySelector('.tpl-hook_headline')?.textContent.replace(/\s/g, ''),
      chart: Array.from(document.querySelectorAll('.chart-axis .num-ltr'), (text) => text.textContent),
      sounds: player?.events().filter(({ type, gain }) => type === 'sweep' && gain === 0.35),
    };
  });
  expect(page).toEqual({
    // The first scene has entered when the video begins.
    isHidden: false,
    startsBelow: false,
    images: 0,
    headline: '<imgsrc=x>&<b>bold</b>moves',
    chart: ['0.00', '0.01', '0.02', '0.03', '0.04', '0.04'],
    sounds: [48, 96, 144].map((f) => ({ f, type: 'sweep', gain: 0.35, dur: 12 })),
  });
});

test('a logo stands whole in the corner that was asked for, and texts keep off it', async ({ stage }) => {
  const drawing =
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 400 100"><circle cx="50" cy="50" r="50"/></svg>';
  const look = { logo: `data:image/svg+xml,${encodeURIComponent(drawing)}` };
  const scenes: SampleScene[] = [{ t: 'insight', slots: longestScene('insight', 'en') }];
  for (const format of NAMED_FORMATS) {
    for (const corner of LOGO_CORNERS) {
      const video = sampleVideo({ scenes, format, style: { logo: { at: 'corner', corner } } });
      await showStage(stage, { ...video, look });
      await showFrame(stage, SETTLED);
      const { logo, text, ...frame } = await stage.evaluate(() => {
        const rectOf = (selector: string) => {
          const {
            left = 0,
            top = 0,
            right = 0,
            bottom = 0,
          } = document.querySelector(selector)?.getBoundingClientRect() ?? {};
          return { left, top, right, bottom };
        };
        return { logo: rectOf('img.logo'), text: rectOf('[data-slot=statement]'), ...rectOf('.vs-stage') };
      });
      const [isTop, isLeft] = [corner.startsWith('top'), corner.endsWith('left')];
      expect.soft((logo.right - logo.left) / (logo.bottom - logo.top), corner).toBeCloseTo(4, 1);
      expect
        .soft([logo.top < frame.bottom / 2, logo.left < frame.right / 2], corner)
        .toEqual([isTop, isLeft]);
      expect
        .soft(isTop ? text.top >= logo.bottom : text.bottom <= logo.top, `${format} ${corner}`)
        .toBe(true);
    }
  }
});

test('a last scene that is nothing but the logo shows it large in the middle, and the corner none', async ({
  stage,
}) => {
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="99" height="99"><circle cx="49" cy="49" r="45"/></svg>`;
  const look = { logo: `data:image/svg+xml,${encodeURIComponent(drawing)}` };
  const scenes: SampleScene[] = [
    { t: 'title_card', slots: { title: 'Off it goes' } },
    { t: 'cta_outro', slots: {} },
  ];
  for (const format of NAMED_FORMATS) {
    await showStage(stage, { ...sampleVideo({ scenes, format, style: { logo: { at: 'both' } } }), look });
    const cornerAt = async (frame: number) => {
      await showFrame(stage, frame);
      return stage.evaluate(() => document.querySelector<HTMLElement>('.vs-stage > .logo')?.style.opacity);
    };
    expect.soft(await cornerAt(SETTLED), format).toBe('1');
    expect.soft(await cornerAt(SCENE_FRAMES + SETTLED), format).toBe('0');
    const { width, height } = resolveFormat(format);
    const { x, y, w } = await stage.evaluate(() => {
      const {
        x = 0,
        y = 0,
        width: w = 0,
        height: h = 0,
      } = document.querySelector('.vs-scene .logo')?.getBoundingClientRect() ?? {};
      return { x: x + w / 2, y: y + h / 2, w };
    });
    expect.soft([Math.round(x), Math.round(y)], format).toEqual([width / 2, height / 2]);
    expect.soft(w, format).toBeGreaterThan(0.35 * Math.min(width, height));
  }
});

test('a scene stands on its own colour, and a last one on what shows its logo', async ({ stage }) => {
  const logoOf = (inside = '') => {
    const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="99" height="99"><circle cx="49" cy="49" r="45"/>${inside}</svg>`;
    return `data:image/svg+xml,${encodeURIComponent(drawing)}`;
  };
  const scenes: SampleScene[] = [
    { t: 'title_card', slots: { title: 'Red' }, ground: '#e53935' },
    { t: 'title_card', slots: { title: 'Usual' } },
    { t: 'cta_outro', slots: { line: 'Play with us' } },
  ];
  const looks = async (logo: string, style: SampleVideo['style']) => {
    const video = sampleVideo({ scenes, format: SMALL, style: { ...style, logo: { at: 'end' } } });
    expect((await showStage(stage, { ...video, look: { logo } })).errors).toEqual([]);
    return stage.evaluate(() => ({
      colours: Array.from(
        document.querySelectorAll('.vs-scene, .vs-scene .logo'),
        (each) => getComputedStyle(each).backgroundColor,
      ),
      glows: document.querySelector<HTMLElement>('.vs-scene .logo')?.style.filter !== '',
    }));
  };
  const [red, white, none] = ['rgb(229, 57, 53)', 'rgb(255, 255, 255)', 'rgba(0, 0, 0, 0)'];
  const asked = { mode: 'dark', colors: { background: '#000000' } } as const;
  expect(await looks(logoOf(), { mode: 'dark' })).toEqual({
    colours: [red, none, white, none],
    glows: false,
  });
  // The ground that somebody asked for stays.
  expect(await looks(logoOf(), asked)).toEqual({ colours: [red, none, none, none], glows: true });
  // A badge is seen by what stands in it.
  const badge = logoOf('<path d="M30 40h40v18h-40z" fill="#fff"/>');
  expect(await looks(badge, { mode: 'dark' })).toEqual({ colours: [red, none, none, none], glows: false });
});

test('a part of a picture that is to be seen closely is whole in the end, on a page that is to be full too', async ({
  stage,
}) => {
  const colours = ['f00', '0f0', '00f', 'f0f'];
  for (const [width, height, caption] of [
    [1600, 900],
    [1600, 900, 'Its handle'],
    [800, 1600],
    [800, 1600, 'Its handle'],
  ] as const) {
    const corners = colours.map((colour, at) => {
      const [x, y] = [(at % 2 ? 0.93 : 0.7) * width, (at > 1 ? 0.93 : 0.5) * height];
      return `<path d="M${x} ${y}h${0.05 * width}v${0.05 * height}h${-0.05 * width}z" fill="#${colour}"/>`;
    });
    const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">${corners.join('')}</svg>`;
    const scene: SampleScene = {
      t: 'image_focus',
      slots: { image: 'photo', closer: [0.7, 0.5, 0.98, 0.98], ...(caption && { caption }) },
      variation: { variant: 'full_bleed', isPinned: true },
    };
    const { project, timeline } = sampleVideo({ scenes: [scene], format: SMALL });
    const assets = [{ id: 'photo', kind: 'image', path: 'cup.jpg', label: 'cup', width, height }] as const;
    const assetUrls = { photo: `data:image/svg+xml,${encodeURIComponent(drawing)}` };
    await showStage(stage, { project: { ...project, assets: [...assets] }, timeline, assetUrls });
    await showFrame(stage, SCENE_FRAMES - 5);
    const shot = `data:image/png;base64,${(await stage.locator('.vs-stage').screenshot()).toString('base64')}`;
    const seen = await stage.evaluate(async (url) => {
      const image = new Image();
      image.src = url;
      await image.decode();
      const brush = new OffscreenCanvas(image.width, image.height).getContext('2d');
      brush?.drawImage(image, 0, 0);
      const { data = [] } = brush?.getImageData(0, 0, image.width, image.height) ?? {};
      const found = new Set<string>();
      for (let at = 0; at < data.length; at += 4)
        found.add([0, 1, 2].map((part) => ((data[at + part] ?? 0) / 17).toString(16)).join(''));
      return [...found];
    }, shot);
    expect.soft(seen, `${width}x${height} ${caption}`).toEqual(expect.arrayContaining(colours));
  }
});

test('a bar is as long as its figure, however small that is', async ({ stage }) => {
  const values = [100, 50, 5];
  const bars = values.map((value, index) => ({ label: `No. ${index + 1}`, value }));
  const rows = bars.map(({ label, value }) => ({ name: label, value }));
  const scenes: SampleScene[] = [
    { t: 'bar_chart', slots: { title: 'Sold', bars }, variation: { variant: 'vertical' } },
    { t: 'bar_chart', slots: { title: 'Sold', bars }, variation: { variant: 'horizontal' } },
    { t: 'bar_chart', slots: { title: 'Sold', bars }, variation: { variant: 'lollipop' } },
    { t: 'ranking_ladder', slots: { title: 'Sold', rows }, variation: { variant: 'bars_right' } },
  ];
  await showStage(stage, sampleVideo({ scenes, format: '16:9' }));
  const lengths = await stage.evaluate(() =>
    ['height', 'width', 'height', 'width'].map((side, index) =>
      Array.from(
        document.querySelectorAll<HTMLElement>(`[data-scene=s${index + 1}] [style*="transform-origin"]`),
        ({ style }) => Number.parseFloat(style.getPropertyValue(side)),
      ),
    ),
  );
  for (const [longest = 0, ...others] of lengths)
    expect(others.map((length) => Math.round((100 * length) / longest))).toEqual([50, 5]);
});

test('a bar fills up towards its goal, from the side where reading begins', async ({ stage }) => {
  for (const [lang, label] of [
    ['en', 'Playground'],
    ['ar', 'ملعبنا'],
  ] as const) {
    const slots = { value: 3150, prefix: '£', goal: 5000, label };
    await showStage(stage, sampleVideo({ scenes: [{ t: 'stat', slots }], format: SMALL, lang }));
    const filled: number[] = [];
    for (const frame of [0, 20, SETTLED]) {
      await stage.evaluate((at) => globalThis.player?.slots[0]?.inst?.setFrame(at), frame);
      filled.push(
        await stage.evaluate((isRtl) => {
          const [bar, part] = ['.ghost', '.ghost .glossy'].map((each) =>
            document.querySelector(each)!.getBoundingClientRect(),
          );
          return (isRtl ? bar!.right - part!.left : part!.right - bar!.left) / bar!.width;
        }, lang === 'ar'),
      );
    }
    expect(filled).toEqual([expect.closeTo(0, 1), expect.any(Number), expect.closeTo(0.63, 1)]);
    expect(filled[1]).toBeGreaterThan(0.1);
    expect(filled[1]).toBeLessThan(0.5);
    await expect(stage.locator('[data-slot=goal]')).toHaveText('£5,000');
  }
});

test('only the word that the plan names is accented, and a figure has the letters of its line', async ({
  stage,
}) => {
  const scenes: SampleScene[] = [
    { t: 'cta_outro', slots: { line: 'See you on Sunday' } },
    { t: 'hook_headline', slots: { headline: 'We open on May 12', accent: '12' } },
    { t: 'hook_headline', slots: { headline: 'We open this summer', accent: 'open' } },
    { t: 'hook_headline', slots: { headline: 'We open this summer' } },
  ];
  await showStage(stage, sampleVideo({ scenes }));
  const areAlike = await stage.evaluate(() =>
    Array.from(document.querySelectorAll('.accw'), (word) => {
      const [own, line] = [word, word.parentElement!].map((each) => getComputedStyle(each));
      return own!.fontFamily === line!.fontFamily && own!.fontWeight === line!.fontWeight;
    }),
  );
  expect(areAlike).toEqual([true, false]);
});

test('lines that were given as such stay apart, and a long ending fills the stage', async ({ stage }) => {
  const hours = 'Monday to Friday 9:00 to 18:00\nSaturday 10:00 to 14:00\nSunday closed';
  const thanks =
    'Thank you to all the volunteers who gave their Saturdays to clean the river banks this year';
  const scenes: SampleScene[] = [
    { t: 'insight', slots: { statement: hours } },
    { t: 'cta_outro', slots: { line: hours } },
    { t: 'title_card', slots: { title: 'Hours', sub: hours } },
    { t: 'cta_outro', slots: { line: thanks } },
  ];
  for (const format of NAMED_FORMATS) {
    const { errors, overflows } = await showStage(stage, sampleVideo({ scenes, format }));
    expect({ errors, overflows }, format).toEqual({ errors: [], overflows: [] });
    const [lines, share] = await stage.evaluate(() => {
      const blocks = Array.from(document.querySelectorAll('.vs-scene'), (scene) =>
        Array.from(scene.querySelectorAll('.ln'), ({ textContent }) => textContent.trim()),
      );
      const ending = document.querySelector('[data-scene=s4] .k');
      const stageHeight = document.querySelector('.vs-stage')?.clientHeight ?? 1;
      return [blocks.slice(0, 3), (ending?.clientHeight ?? 0) / stageHeight] as const;
    });
    for (const block of lines) {
      const starts = hours.split('\n').map((row) => row.split(' ')[0]);
      expect(block.filter((line) => starts.some((start) => line.startsWith(start ?? '')))).toHaveLength(3);
    }
    expect(share, format).toBeGreaterThan(0.3);
  }
});

test('the names of a wall fill their tiles, few or many', async ({ stage }) => {
  const team = ['أبو سامر', 'رغد', 'طارق', 'ميساء', 'عبد الرحمن', 'لارا', 'هيا', 'زينة', 'عبير'];
  const wall = (names: readonly string[]): SampleScene => ({
    t: 'grid_wall',
    slots: { title: 'الفريق', tiles: names.map((name) => ({ name })) },
  });
  const scenes = [wall(team), wall([...team, ...team].slice(0, 16))];
  for (const format of ['9:16', '16:9'] as const) {
    await showStage(stage, sampleVideo({ scenes, format, lang: 'ar' }));
    const sizes = await stage.evaluate(() =>
      Array.from(document.querySelectorAll<HTMLElement>('[data-slot="tiles.0.name"]'), ({ style }) =>
        Number.parseFloat(style.fontSize),
      ),
    );
    // In points of a phone that shows the whole width.
    const [few = 0, many = 0] = sizes.map((size) => (390 * size) / resolveFormat(format).width);
    expect(few).toBeGreaterThan(17);
    expect(many).toBeGreaterThan(11);
  }
});

test('the line below the title of a card is as large on every card', async ({ stage }) => {
  const cards = {
    'Mix the dough': 'Flour, water and salt',
    'Let it rest': 'For 40 minutes, under a cloth',
    'Cool it down before you cut into it': 'Fold it three times and turn it over on the table',
  };
  const scenes = Object.entries(cards).map(([title, sub]): SampleScene => ({
    t: 'title_card',
    slots: { title, sub },
  }));
  for (const format of NAMED_FORMATS) {
    expect(await showStage(stage, sampleVideo({ scenes, format }))).toMatchObject({
      errors: [],
      overflows: [],
    });
    const sizes = await stage.evaluate(() =>
      Array.from(document.querySelectorAll<HTMLElement>('[data-slot=sub]'), ({ style }) => style.fontSize),
    );
    expect(new Set(sizes).size, `${format}: ${sizes.join()}`).toBe(1);
  }
});

test('what is to be kept in mind is as large as a headline, and all below a picture is centred', async ({
  stage,
}) => {
  const scenes: SampleScene[] = [
    {
      t: 'stat',
      slots: { value: 520, prefix: '£', label: 'for the room', context: 'From the 1st of February' },
    },
    { t: 'stat', slots: { value: 520, prefix: '£', label: 'for the room', context: 'Bring your cat' } },
    { t: 'cta_outro', slots: { line: 'بنستناكم بكرة', handle: 'مخبز القمر', image: 'image' } },
  ];
  const { project, timeline } = sampleVideo({ scenes, lang: 'ar' });
  const asset = { id: 'image', kind: 'image' as const, path: '', label: 'A loaf', width: 1080, height: 1440 };
  const assetUrls = { image: photograph('light', 1080, 1440) };
  await showStage(stage, { project: { ...project, assets: [asset] }, timeline, assetUrls });
  const [dated, other] = await stage.evaluate(() =>
    Array.from(document.querySelectorAll<HTMLElement>('[data-slot=context]'), ({ style, className }) => ({
      size: Number.parseFloat(style.fontSize),
      hasHeadlineLetters: className.includes('t-caps'),
    })),
  );
  expect(dated?.size).toBeGreaterThan(100);
  expect([dated, other].map((text) => text?.hasHeadlineLetters)).toEqual([true, true]);
  const middles = await stage.evaluate(() =>
    ['line', 'handle'].map((slot) => {
      const { left = 0, right = 0 } =
        document.querySelector(`[data-scene=s3] [data-slot=${slot}]`)?.getBoundingClientRect() ?? {};
      return Math.round((left + right) / 2);
    }),
  );
  expect(middles[1]).toBe(middles[0]);
});

test('a scene fills its room, and each text runs in its own direction', async ({ stage }) => {
  const credit = '“Still Water” by Ana Prado (CC BY 4.0)';
  const scenes: SampleScene[] = [
    { t: 'title_card', slots: { title: 'Off it goes' } },
    {
      t: 'bullets',
      slots: { title: 'Opening hours', points: ['Saturday: 9 am to 2 pm', 'Friday: closed.'] },
    },
    { t: 'cta_outro', slots: { line: 'احجز مقعدك الآن', sources: credit } },
  ];
  for (const format of NAMED_FORMATS) {
    const { width, height } = resolveFormat(format);
    await showStage(stage, sampleVideo({ scenes, lang: 'ar', format }));
    const texts = await stage.evaluate(() =>
      Array.from(document.querySelectorAll<HTMLElement>('[data-slot]'), ({ dataset, dir, style }) => ({
        slot: dataset.slot,
        dir,
        side: style.textAlign,
        size: Number.parseFloat(style.fontSize),
      })),
    );
    const sizeOf = (slot: string) => texts.find((text) => text.slot === slot)?.size;
    const side = Math.min(width, height);
    expect.soft(sizeOf('title'), format).toBeGreaterThan(0.14 * side);
    expect.soft(sizeOf('points.0'), format).toBeGreaterThan(0.06 * side);
    expect.soft(texts.find(({ slot }) => slot === 'points.1')).toMatchObject({ dir: 'ltr', side: 'left' });
    expect.soft(texts.find(({ slot }) => slot === 'sources')).toMatchObject({ dir: 'ltr', side: 'center' });
    expect.soft(texts.find(({ slot }) => slot === 'line')).toMatchObject({ dir: 'rtl' });
  }
});
