// The pictures of a video on this computer, drawn in a hidden page.
import { asList, asNumber, asRecord, asString } from '../../../../shared/basics/records.ts';
import { type ReadingPage, withReadingPage } from '../recordings/reading-page.ts';

const STILL_SIDE = 768;

export interface Still {
  ms: number;
  /** A JPEG picture as a data address. */
  dataUrl: string;
}

function withVideo<Result>(file: string, use: (page: ReadingPage) => Promise<Result>): Promise<Result> {
  return withReadingPage(async (page) => {
    await page.ask('openVideo', page.grant(file));
    return use(page);
  });
}

/** One for each time in milliseconds, in the order asked, and never larger than the video's own pictures. */
export function grabStills(
  file: string,
  times: readonly number[],
  longestSide = STILL_SIDE,
): Promise<Still[]> {
  return withVideo(file, async (page) => {
    const stills = asList(await page.ask('grabStills', times, longestSide)).map(asRecord);
    return stills.map(({ ms, dataUrl }) => ({ ms: asNumber(ms), dataUrl: asString(dataUrl) }));
  });
}

/** For comparing moments: the grey levels of a small picture of each. */
export function thumbnailsOf(file: string, times: readonly number[]): Promise<number[][]> {
  return withVideo(file, async (page) =>
    asList(await page.ask('thumbnails', times)).map((levels) =>
      asList(levels).map((level) => asNumber(level)),
    ),
  );
}

/** How much the picture changes from each of some evenly spread moments to the next. */
export function skimMotion(file: string, samples: number) {
  return withVideo(file, async (page) => {
    const { durationMs, times, motion } = asRecord(await page.ask('skimMotion', samples));
    return {
      durationMs: asNumber(durationMs),
      times: asList(times).map((ms) => asNumber(ms)),
      motion: asList(motion).map((change) => asNumber(change)),
    };
  });
}
