// Draws the scenes of generated videos into screenshots/scenes, to be looked at. Arguments keep only the sheets whose
// name holds one of them, or the templates of that name.
import { mkdirSync } from 'node:fs';
import path from 'node:path';
import { chromium, type Browser, type Page } from '@playwright/test';
import { findChromium } from '../src/platform/installed-chromium.ts';
import { FORMAT_SIZES, NAMED_FORMATS, type NamedFormat } from '../src/shared/video/formats.ts';
import { TEMPLATE_DEFS, TEMPLATE_IDS, type TemplateId } from '../src/shared/video/scenes/templates.ts';
import { MODES, PRESET_IDS } from '../src/shared/video/storyboard.ts';
import { clipAddress, photograph } from '../test/support/video/pictures.ts';
import { SAMPLE_CONTENT } from '../test/support/video/sample-content.ts';
import {
  allVariants,
  longestScene,
  SAMPLE_LANGUAGES,
  type SampleLanguage,
  type SampleVideo,
  sampleVideo,
} from '../test/support/video/scene-samples.ts';
import { buildStagePage, openStagePage, showFrame, showStage } from '../test/support/video/stage-page.ts';

const FOLDER = path.resolve(import.meta.dirname, '../screenshots/scenes');
/** By then every entrance is over. */
const SETTLED = 150;
/** Of one picture on a sheet. */
const TILE_HEIGHT: Readonly<Record<NamedFormat, number>> = {
  '9:16': 620,
  '16:9': 380,
  '1:1': 480,
  '4:5': 560,
};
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
const fileName = (format: NamedFormat) => format.replace(':', 'x');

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

async function picture(page: Page, format: NamedFormat): Promise<Buffer> {
  const { width, height } = FORMAT_SIZES[format];
  const scale = TILE_HEIGHT[format] / height;
  await page.setViewportSize({ width: Math.round(width * scale), height: TILE_HEIGHT[format] });
  await page.evaluate(([w = 0, h = 0]) => globalThis.player?.fit(w, h), [width * scale, height * scale]);
  return page.screenshot();
}

async function drawTemplates(
  browser: Browser,
  page: Page,
  assetUrls: Record<string, string>,
  { format, lang, longest }: { format: NamedFormat; lang: SampleLanguage; longest: boolean },
): Promise<void> {
  const name = `${longest ? 'longest' : 'templates'}.${fileName(format)}.${lang}`;
  if (!isWanted(name)) return;
  const variants = allVariants(templates);
  for (let first = 0; first < variants.length; first += TILES_ON_A_SHEET) {
    const tiles: Tile[] = [];
    for (const { t, variant } of variants.slice(first, first + TILES_ON_A_SHEET)) {
      const slots = longest ? longestScene(t, lang) : SAMPLE_CONTENT[lang][t];
      const transparent = TEMPLATE_DEFS[t].overlay === true;
      const video = sampleVideo({ scenes: [{ t, slots, variation: { variant } }], lang, format });
      const { errors, overflows } = await showStage(page, { ...video, transparent, assetUrls });
      await page.evaluate(
        (url) => {
          document.body.style.background = url;
        },
        transparent ? `center / cover url("${assetUrls.photo}")` : '',
      );
      await showFrame(page, t === 'caption' ? 60 : SETTLED);
      const faults = [...errors.map(({ error }) => error), ...overflows.flatMap((each) => each.overflows)];
      tiles.push({ label: `${t} ${variant} ${faults.join()}`, picture: await picture(page, format) });
    }
    await writeSheet(browser, `${name}.${Math.floor(first / TILES_ON_A_SHEET) + 1}`, tiles);
  }
}

async function drawFrames(
  page: Page,
  video: SampleVideo & { format?: NamedFormat },
  frames: readonly number[],
  label: string,
): Promise<Tile[]> {
  await showStage(page, sampleVideo(video));
  const tiles: Tile[] = [];
  for (const frame of frames) {
    await showFrame(page, frame);
    tiles.push({ label: `${label} ${frame}`, picture: await picture(page, video.format ?? '9:16') });
  }
  return tiles;
}

const story = (lang: SampleLanguage) => STORY.map((t) => ({ t, slots: SAMPLE_CONTENT[lang][t] }));

async function drawLooks(browser: Browser, page: Page): Promise<void> {
  for (const lang of SAMPLE_LANGUAGES) {
    for (const preset of PRESET_IDS) {
      if (!isWanted(`looks.${preset}.${lang}`)) continue;
      const tiles: Tile[] = [];
      for (const mode of MODES) {
        const video = { scenes: story(lang), lang, style: { preset, mode } };
        const frames = STORY.map((_, index) => 240 * index + SETTLED);
        tiles.push(...(await drawFrames(page, video, frames, `${preset} ${mode}`)));
      }
      await writeSheet(browser, `looks.${preset}.${lang}`, tiles);
    }
  }
}

async function drawMotion(browser: Browser, page: Page): Promise<void> {
  if (!isWanted('motion')) return;
  const entrance = [0, 4, 6, 8, 10, 12, 15, 18, 22, 28, 36, 60];
  const scenes = story('en').slice(0, 2);
  await writeSheet(browser, 'motion.entrance', await drawFrames(page, { scenes }, entrance, 'frame'));
  const video = { scenes: scenes.map((scene) => ({ ...scene, dur: 90 })), crossIn: 12 };
  const across = [76, 78, 80, 82, 83, 84, 85, 86, 88, 90, 94, 100];
  await writeSheet(browser, 'motion.cross-over', await drawFrames(page, video, across, 'frame'));
}

const browser = await chromium.launch({ executablePath: findChromium() });
try {
  const page = await browser.newPage();
  page.on('console', (message) => console.log(message.text()));
  page.on('pageerror', (error) => console.log(error.message));
  await openStagePage(page, await buildStagePage());
  const film = clipAddress('gradients=s=1280x720:c0=0xd9a066:c1=0x6d3c1a:c2=0xf4ead9:n=3:d=6:speed=0.02');
  const assetUrls = { photo: photograph('light'), image: photograph('light'), film, video: film };
  for (const format of NAMED_FORMATS) {
    for (const lang of SAMPLE_LANGUAGES) {
      await drawTemplates(browser, page, assetUrls, { format, lang, longest: false });
      await drawTemplates(browser, page, assetUrls, { format, lang, longest: true });
    }
  }
  await drawLooks(browser, page);
  await drawMotion(browser, page);
} finally {
  await browser.close();
}
