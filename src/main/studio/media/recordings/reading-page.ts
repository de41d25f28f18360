// A hidden page that looks into files on disk. The files themselves never lie in the main process.
import { asRecord, asString } from '../../../../shared/basics/records.ts';
import { grantMedia, revokeMedia } from '../../video-render/media/grants.ts';
import { videoSession } from '../../video-render/media/session.ts';
import { closeAll, loadVideoPage, lossOf } from '../../video-render/pages/open-page.ts';

/** What `ui/render/reading/read-role.ts` offers. Those that open or read a file take its address first. */
type Action =
  | 'openSound'
  | 'cutSound'
  | 'takeBytes'
  | 'measureSound'
  | 'probeVideo'
  | 'openVideo'
  | 'skimMotion'
  | 'thumbnails'
  | 'grabStills'
  | 'findFocus'
  | 'measureDetail'
  | 'averageColour'
  | 'shrinkPicture'
  | 'toJpeg';

/** The page has looked, and the file would not be read. Any other error means that the page itself is gone. */
export class UnreadableMedia extends Error {
  override readonly name = 'UnreadableMedia';
}

export interface ReadingPage {
  /** Rejects with an `UnreadableMedia` in the page's own words. */
  ask(action: Action, ...given: unknown[]): Promise<unknown>;
  /** Where the page finds a file, until it is closed. */
  grant(path: string): string;
  close(): Promise<void>;
}

export async function openReadingPage(): Promise<ReadingPage> {
  const window = videoSession().openWindow({ name: 'media-reader' });
  const granted: string[] = [];
  const lost = lossOf(window, 'the page that reads the file was lost — try again');
  const close = async () => {
    revokeMedia(granted.splice(0));
    await closeAll([window]);
  };
  try {
    await loadVideoPage(window, 'read');
  } catch (error) {
    await close();
    throw error;
  }
  return {
    close,
    grant(path) {
      const address = grantMedia(path);
      granted.push(address);
      return address;
    },
    async ask(action, ...given) {
      const script = `__dvRead.${action}(${given.map((each) => JSON.stringify(each)).join()})`;
      const { value, error } = asRecord(await Promise.race([window.evaluate(script), lost]));
      if (error !== undefined) throw new UnreadableMedia(asString(error));
      return value;
    },
  };
}

/** The page is gone when this settles. */
export async function withReadingPage<Result>(use: (page: ReadingPage) => Promise<Result>): Promise<Result> {
  const page = await openReadingPage();
  try {
    return await use(page);
  } finally {
    await page.close();
  }
}
