// Shows the model what it has planned or changed. A page that is empty, or covered, can only be seen.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { SECOND_MS, within } from '../../../../shared/basics/time.ts';
import type { ToolResult } from '../../../agent/tools/tool.ts';
import { logger } from '../../../core/log/logger.ts';
import { picturesOfPages } from '../../video-render/pictures-of-pages.ts';
import { loadVideo } from '../projects/live-videos.ts';

const log = logger('video');

/** A clip that cannot be read may keep its page for minutes. */
const LONGEST_LOOK_MS = 20 * SECOND_MS;
const LOOK =
  'Its pages are attached, in order. Look at them before you answer: is all there that was asked for, in its right place, whole and easy to read on a phone? If not, say so to video.edit at once; its version takes the place of this one. A picture that you save anew under its own name is taken by video.export.';

/** The answer with pictures of the video as it is now; as it was where they cannot be drawn. */
export async function withPages(id: string, answer: ToolResult): Promise<ToolResult> {
  const { project, storyboard, timeline } = loadVideo(id) ?? {};
  if (!answer.ok || !project || !storyboard || !timeline) return answer;
  try {
    const drawn = picturesOfPages({ ...project, storyboard }, timeline);
    const pages = await within(LONGEST_LOOK_MS, drawn, []);
    if (pages.length === 0) return answer;
    return {
      ...answer,
      text: `${answer.text}\n${LOOK}`,
      images: pages.map(({ at, dataUrl }) => ({ dataUrl, detail: 'low', name: `the video at ${at} s` })),
    };
  } catch (error) {
    log.warn(`no pictures of the planned video: ${errorMessage(error)}`);
    return answer;
  }
}
