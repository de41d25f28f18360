// Draws the scenes of generated videos into screenshots/scenes, to be looked at. Arguments keep only the sheets whose
// name holds one of them, or the templates of that name.
import { execFileSync } from 'node:child_process';
import { mkdirSync } from 'node:fs';
import path from 'node:path';
import { chromium, type Browser, type Page } from '@playwright/test';
import { findChromium } from '../src/platform/installed-chromium.ts';
import { NAMED_FORMATS, type NamedFormat, resolveFormat } from '../src/shared/video/formats.ts';
import { TEMPLATE_DEFS, TEMPLATE_IDS, type TemplateId } from '../src/shared/video/scenes/templates.ts';
import { MODES, PRESET_DEFAULT_MODE, PRESET_IDS, type PresetId } from '../src/shared/video/storyboard.ts';
import { clipAddress, photograph } from '../test/support/video/pictures.ts';
import { SAMPLE_CONTENT } from '../test/support/video/sample-content.ts';
import {
  allVariants,
  longestScene,
  SAMPLE_LANGUAGES,
  SAMPLE_SECONDS,
  type SampleLanguage,
  type SampleVideo,
  sampleVideo,
} from '../test/support/video/scene-samples.ts';
import { buildStagePage, openStagePage, showFrame, showStage } from '../test/support/video/stage-page.ts';

const FOLDER = path.resolve(import.meta.dirname, '../screenshots/scenes');
const README_PICTURE = path.resolve(import.meta.dirname, '../docs/images/videos.webp');
/** By then every entrance is over. */
const SETTLED = 150;
/** Of one picture on a sheet. */
const TILE_HEIGHT: Readonly<Record<NamedFormat, number>> = {
  '9:16': 620,
  '16:9': 380,
  '1:1': 480,
  '4:5': 560,
};
const SCENE_FRAMES = 30 * SAMPLE_SECONDS;
/** Half-way through the words of a caption. */
const WHILE_SPEAKING = 60;
const TILES_ON_A_SHEET = 12;
const STORY: readonly TemplateId[] = [
  'hook_headline',
  'stat',
  'compare_split',
  'bar_chart',
  'quote',
  'cta_outro',
];

interface Tile {
  label: string;
  picture: Buffer;
}

const words = process.argv.slice(2);
const templates = words.filter((word) => TEMPLATE_IDS.some((id) => id === word));
const sheetWords = words.filter((word) => !templates.includes(word));
const isWanted = (name: string) => sheetWords.length === 0 || sheetWords.some((word) => name.includes(word));

async function writeSheet(browser: Browser, name: string, tiles: readonly Tile[]): Promise<void> {
  const page = await browser.newPage({ viewport: { width: 2400, height: 600 } });
  const figures = tiles.map(
    ({ label, picture }) =>
      `<figure><img src="data:image/png;base64,${picture.toString('base64')}"><figcaption>${label}</figcaption></figure>`,
  );
  await page.setContent(`<style>
    body { display: flex; flex-wrap: wrap; gap: 14px; width: max-content; max-width: 2372px; margin: 14px; background: #555; }
    figure { margin: 0; color: white; font: 15px sans-serif; } img { display: block; }
  </style>${figures.join('')}`);
  const file = path.join(FOLDER, `${name}.png`);
  mkdirSync(FOLDER, { recursive: true });
  await page.locator('body').screenshot({ path: file });
  await page.close();
  console.log(file);
}

/** Draws moments of a video, each at its frame. */
async function drawMoments(
  page: Page,
  video: SampleVideo,
  moments: readonly { frame: number; label: string }[],
  { footage, assetUrls }: { footage?: string; assetUrls?: Record<string, string> } = {},
): Promise<Tile[]> {
  const { format = '9:16' } = video;
  const { width, height } = resolveFormat(format);
  const tileHeight = TILE_HEIGHT[width > height ? '16:9' : width === height ? '1:1' : '9:16'];
  const size = { width: Math.round((tileHeight * width) / height), height: tileHeight };
  await page.setViewportSize(size);
  const { errors, overflows } = await showStage(page, {
    ...sampleVideo(video),
    transparent: footage !== undefined,
    ...(assetUrls && { assetUrls }),
  });
  for (const fault of [...errors, ...overflows]) console.log(fault);
  await page.evaluate(
    ([background = '', w, h]) => {
      document.body.style.background = background;
      globalThis.player?.fit(Number(w), Number(h));
    },
    [footage ? `center / cover url("${footage}")` : '', String(size.width), String(size.height)],
  );
  const tiles: Tile[] = [];
  for (const { frame, label } of moments) {
    await showFrame(page, frame);
    tiles.push({ label, picture: await page.screenshot() });
  }
  return tiles;
}

interface Look {
  format: NamedFormat;
  lang: SampleLanguage;
  longest: boolean;
}

/** Every layout, settled; the overlays over a photograph. */
async function drawTemplates(
  browser: Browser,
  page: Page,
  assetUrls: Record<string, string>,
  { format, lang, longest }: Look,
): Promise<void> {
  const of = `${format.replace(':', 'x')}.${lang}`;
  const kinds = [
    { name: `${longest ? 'longest' : 'templates'}.${of}`, isOverlay: false, footage: undefined },
    ...(['light', 'dark'] as const).map((tone) => ({
      name: `${longest ? 'longest-' : ''}overlays.${tone}.${of}`,
      isOverlay: true,
      footage: photograph(tone),
    })),
  ];
  for (const { name, isOverlay, footage } of kinds.filter((kind) => isWanted(kind.name))) {
    const variants = allVariants(templates).filter(({ t }) => !!TEMPLATE_DEFS[t].overlay === isOverlay);
    for (let first = 0; first < variants.length; first += TILES_ON_A_SHEET) {
      const shown = variants.slice(first, first + TILES_ON_A_SHEET);
      const scenes = shown.map(({ t, variant }) => ({
        t,
        slots: longest ? longestScene(t, lang) : SAMPLE_CONTENT[lang][t],
        variation: { variant },
      }));
      const moments = shown.map(({ t, variant }, index) => ({
        frame: index * SCENE_FRAMES + (t === 'caption' ? WHILE_SPEAKING : SETTLED),
        label: `${t} ${variant}`,
      }));
      const more = { assetUrls, ...(footage !== undefined && { footage }) };
      const tiles = await drawMoments(page, { scenes, lang, format }, moments, more);
      await writeSheet(browser, `${name}.${first / TILES_ON_A_SHEET + 1}`, tiles);
    }
  }
}

const story = (lang: SampleLanguage) => STORY.map((t) => ({ t, slots: SAMPLE_CONTENT[lang][t] }));

/** One storyboard in every look. */
async function drawLooks(browser: Browser, page: Page): Promise<void> {
  for (const lang of SAMPLE_LANGUAGES) {
    for (const preset of PRESET_IDS) {
      if (!isWanted(`looks.${preset}.${lang}`)) continue;
      const tiles: Tile[] = [];
      for (const mode of MODES) {
        const moments = STORY.map((t, index) => ({
          frame: index * SCENE_FRAMES + SETTLED,
          label: `${preset} ${mode} ${t}`,
        }));
        const video = { scenes: story(lang), lang, style: { preset, mode } };
        tiles.push(...(await drawMoments(page, video, moments)));
      }
      await writeSheet(browser, `looks.${preset}.${lang}`, tiles);
    }
  }
}

/** An entrance and a cross-over, frame by frame. */
async function drawMotion(browser: Browser, page: Page): Promise<void> {
  if (!isWanted('motion')) return;
  const momentsAt = (frames: readonly number[]) =>
    frames.map((frame) => ({ frame, label: `frame ${frame}` }));
  const scenes = story('en').slice(0, 2);
  const entrance = momentsAt([0, 4, 6, 8, 10, 12, 15, 18, 22, 28, 36, 60]);
  await writeSheet(browser, 'motion.entrance', await drawMoments(page, { scenes }, entrance));
  const video = { scenes: scenes.map((scene) => ({ ...scene, dur: 90 })), crossIn: 12 };
  const across = momentsAt([76, 78, 80, 82, 83, 84, 85, 86, 88, 90, 94, 100]);
  await writeSheet(browser, 'motion.cross-over', await drawMoments(page, video, across));
}

/** The picture of the README and of the guide. */
async function drawReadme(browser: Browser, page: Page): Promise<void> {
  if (!isWanted('readme')) return;
  const shots: { lang: SampleLanguage; preset: PresetId; at: number }[] = [
    { lang: 'en', preset: 'glossy_grid', at: 0 },
    { lang: 'ar', preset: 'midnight', at: 1 },
    { lang: 'en', preset: 'bold_pop', at: 3 },
    { lang: 'ar', preset: 'warm_story', at: 4 },
    { lang: 'en', preset: 'terminal_finance', at: 3 },
    { lang: 'en', preset: 'clean_product', at: 5 },
  ];
  const tiles: Tile[] = [];
  for (const { lang, preset, at } of shots) {
    const style = { preset, mode: PRESET_DEFAULT_MODE[preset] };
    tiles.push(
      ...(await drawMoments(page, { scenes: story(lang), lang, style }, [
        { frame: at * SCENE_FRAMES + SETTLED, label: preset },
      ])),
    );
  }
  const sheet = await browser.newPage({ viewport: { width: 1200, height: 330 } });
  const pictures = tiles.map(
    ({ picture }) => `<img src="data:image/png;base64,${picture.toString('base64')}">`,
  );
  await sheet.setContent(`<style>
    body { display: flex; gap: 12px; width: max-content; margin: 0; } img { height: 330px; border-radius: 8px; }
  </style>${pictures.join('')}`);
  const picture = await sheet.locator('body').screenshot({ omitBackground: true });
  execFileSync('convert', ['png:-', '-quality', '85', README_PICTURE], { input: picture });
  await sheet.close();
  console.log(README_PICTURE);
}

const browser = await chromium.launch({ executablePath: findChromium() });
try {
  const page = await browser.newPage();
  page.on('console', (message) => console.log(message.text()));
  page.on('pageerror', (error) => console.log(error.message));
  await openStagePage(page, await buildStagePage());
  const film = clipAddress('gradients=s=1280x720:c0=0xd9a066:c1=0x6d3c1a:c2=0xf4ead9:n=3:d=6:speed=0.02');
  const photo = photograph('light');
  const assetUrls = { photo, image: photo, film, video: film };
  for (const format of NAMED_FORMATS) {
    for (const lang of SAMPLE_LANGUAGES) {
      await drawTemplates(browser, page, assetUrls, { format, lang, longest: false });
      await drawTemplates(browser, page, assetUrls, { format, lang, longest: true });
    }
  }
  await drawLooks(browser, page);
  await drawMotion(browser, page);
  await drawReadme(browser, page);
} finally {
  await browser.close();
}
