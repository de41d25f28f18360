// The built video page under its own policy, with its stage in reach of a test or a script.
import { readFileSync } from 'node:fs';
import path from 'node:path';
import type { Page } from '@playwright/test';
import { build } from 'vite';
import { ROOT, videoPageConfig } from '../../../scripts/build/configs.ts';
import { VIDEO_PAGE_CSP } from '../../../scripts/build/content-security-policy.ts';
import type { VideoProject } from '../../../src/shared/video/project.ts';
import type { Timeline } from '../../../src/shared/video/timeline.ts';
import type { ThemeOptions } from '../../../src/ui/render/theme/stage-theme.ts';
import type { BrandKit } from '../../../src/shared/video/brand-kit.ts';

const ORIGIN = 'http://stage.localhost';
const TYPES: Partial<Record<string, string>> = {
  '.js': 'text/javascript',
  '.css': 'text/css',
  '.woff2': 'font/woff2',
};

export type StageFiles = ReadonlyMap<string, string | Buffer>;

/** The page as it ships, but for the script that it starts with. */
export async function buildStagePage(): Promise<StageFiles> {
  const config = videoPageConfig();
  const result = await build({
    ...config,
    build: {
      ...config.build,
      write: false,
      rolldownOptions: {
        ...config.build?.rolldownOptions,
        input: path.join(ROOT, 'test/support/video/stage-sampler.ts'),
        output: { entryFileNames: 'sampler.js' },
      },
    },
  });
  const outputs = [result].flat().flatMap((each) => ('output' in each ? each.output : []));
  const files = new Map(
    outputs.map((file) => [
      `/${file.fileName}`,
      file.type === 'chunk' ? file.code : Buffer.from(file.source),
    ]),
  );
  const sheets = [...files.keys()].filter((name) => name.endsWith('.css'));
  const page = readFileSync(path.join(ROOT, 'src/ui/video-render.html'), 'utf8').replace(
    /<script.*<\/script>/,
    `${sheets.map((sheet) => `<link rel="stylesheet" href="${sheet}">`).join('')}
     <script type="module" src="/sampler.js"></script>`,
  );
  return files.set('/', page);
}

/** Answers the page's requests from memory. Nothing leaves this computer. */
export async function openStagePage(page: Page, files: StageFiles): Promise<void> {
  await page.route(`${ORIGIN}/**`, async (route) => {
    const { pathname } = new URL(route.request().url());
    const body = files.get(pathname);
    if (body === undefined) return route.fulfill({ status: 404 });
    const contentType = TYPES[path.extname(pathname)] ?? 'text/html';
    const headers = { 'content-security-policy': VIDEO_PAGE_CSP };
    return route.fulfill({ body, contentType, headers });
  });
  await page.goto(`${ORIGIN}/`);
  await page.waitForFunction(() => 'sampler' in globalThis);
}

export interface StageLoad {
  project: VideoProject;
  timeline: Timeline;
  look?: ThemeOptions;
  brand?: BrandKit;
  transparent?: boolean;
  /** By the id of the asset. */
  assetUrls?: Record<string, string>;
}

export interface StageReport {
  errors: { sceneId: string; error: string }[];
  overflows: { sceneId: string; overflows: string[]; minFont: number }[];
  missingFonts: string[];
  /** Of the whole load, fonts included. */
  ms: number;
}

/** Shows a storyboard, in place of the one before. `stage.player` is its player in the page. */
export async function showStage(page: Page, load: StageLoad): Promise<StageReport> {
  return page.evaluate(async (text) => {
    const given: StageLoad = JSON.parse(text);
    const { project, timeline, look, brand, transparent = false, assetUrls = {} } = given;
    const { StagePlayer, buildStageTheme, loadStageFonts } = globalThis.sampler;
    globalThis.player?.destroy();
    document.body.style.margin = '0';
    const { style, meta } = project.storyboard;
    const started = performance.now();
    const theme = buildStageTheme(style, { lang: meta.lang, dir: meta.dir, ...look }, brand ?? null);
    const player = new StagePlayer(document.body, { transparent, assetUrl: (id) => assetUrls[id] ?? null });
    globalThis.player = player;
    await player.load(project, timeline, theme);
    const ms = performance.now() - started;
    const { missing } = await loadStageFonts(theme);
    return {
      errors: player.errors(),
      overflows: player.measure().filter(({ overflows }) => overflows.length > 0),
      missingFonts: missing,
      ms,
    };
  }, JSON.stringify(load));
}

export async function showFrame(page: Page, frame: number): Promise<void> {
  await page.evaluate(async (wanted) => {
    globalThis.player?.setFrame(wanted);
    await globalThis.player?.prepare(wanted);
  }, frame);
}
