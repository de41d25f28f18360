// How long a storyboard takes to be ready, and each of its frames to be posed, on the page that draws it.
import { chromium } from '@playwright/test';
import { findChromium } from '../../src/platform/installed-chromium.ts';
import { STORYBOARD_TEMPLATE_IDS } from '../../src/shared/video/scenes/templates.ts';
import { photograph } from '../../test/support/video/pictures.ts';
import { SAMPLE_CONTENT } from '../../test/support/video/sample-content.ts';
import { sampleVideo } from '../../test/support/video/scene-samples.ts';
import { buildStagePage, openStagePage, showStage } from '../../test/support/video/stage-page.ts';
import { type Figure, median, percentile } from '../measure.ts';

const SCENES = 12;
const LOADS = 5;

export default async function (): Promise<Figure[]> {
  const files = await buildStagePage();
  const browser = await chromium.launch({ executablePath: findChromium() });
  try {
    const scenes = STORYBOARD_TEMPLATE_IDS.slice(0, SCENES).map((t) => ({ t, slots: SAMPLE_CONTENT.en[t] }));
    const video = { ...sampleVideo({ scenes }), assetUrls: { photo: photograph('light') } };
    const loads: number[] = [];
    const poses: number[] = [];
    for (let round = 0; round < LOADS; round++) {
      // A new page has no font and no icon yet.
      const page = await browser.newPage();
      await openStagePage(page, files);
      const { ms } = await showStage(page, video);
      loads.push(ms);
      const times = await page.evaluate(() => {
        const { player } = globalThis;
        return Array.from({ length: player?.totalFrames() ?? 0 }, (_, frame) => {
          const start = performance.now();
          player?.setFrame(frame);
          return performance.now() - start;
        });
      });
      poses.push(...times);
      await page.close();
    }
    return [
      {
        name: 'a storyboard of 12 scenes loads, with its fonts',
        value: median(loads),
        unit: 'ms',
        goal: 1000,
      },
      { name: 'posing a frame, 95th percentile', value: percentile(poses, 95), unit: 'ms', goal: 2 },
    ];
  } finally {
    await browser.close();
  }
}
