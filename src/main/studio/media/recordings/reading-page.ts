// A hidden page that looks into one file on disk. The file itself never lies in the main process.
import { asRecord, asString } from '../../../../shared/basics/records.ts';
import { grantMedia, revokeMedia } from '../../video-render/media/grants.ts';
import { videoSession } from '../../video-render/media/session.ts';
import { closeAll, loadVideoPage, lossOf } from '../../video-render/pages/open-page.ts';

/** What `ui/render/reading/read-role.ts` offers. */
type Action = 'openSound' | 'cutSound';

/** The page has looked, and the file would not be read. Any other error means that the page itself is gone. */
export class UnreadableMedia extends Error {
  override readonly name = 'UnreadableMedia';
}

export interface ReadingPage {
  /** Rejects with an `UnreadableMedia` in the page's own words. */
  ask(action: Action, ...given: unknown[]): Promise<unknown>;
  /** Where the page finds the file. */
  address: string;
  close(): Promise<void>;
}

export async function openReadingPage(path: string): Promise<ReadingPage> {
  const window = videoSession().openWindow({ name: 'media-reader' });
  const address = grantMedia(path);
  const lost = lossOf(window, 'the page that reads the file was lost — try again');
  const close = async () => {
    revokeMedia([address]);
    await closeAll([window]);
  };
  try {
    await loadVideoPage(window, 'read');
  } catch (error) {
    await close();
    throw error;
  }
  return {
    address,
    close,
    async ask(action, ...given) {
      const script = `__dvRead.${action}(${given.map((each) => JSON.stringify(each)).join()})`;
      const { value, error } = asRecord(await Promise.race([window.evaluate(script), lost]));
      if (error !== undefined) throw new UnreadableMedia(asString(error));
      return value;
    },
  };
}
