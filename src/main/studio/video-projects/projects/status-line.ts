// Where a video stands, in one sentence for the agent.
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import { NO_SUCH_VIDEO } from './changes.ts';
import { type LiveVideo, loadVideo, savedFile } from './live-videos.ts';

export function statusLine(id: unknown): string {
  const video = loadVideo(id);
  return video ? sentenceFor(video) : NO_SUCH_VIDEO;
}

function sentenceFor(video: LiveVideo): string {
  const { project, storyboard, status, exportedVersion, version } = video;
  const title = `"${storyboard?.meta.title || 'the video'}"`;
  const message = fillPlaceholders(status.message);
  const reason = (status.error || message).replace(/\.$/, '');
  const file = savedFile(video);
  const changed = `${title} changed since it was saved (${file}); video.export saves the new version.`;
  switch (status.state) {
    case 'planning':
      return `${title} is being planned.`;
    case 'rendering':
    case 'encoding':
    case 'verifying':
      return `${title} is being saved: ${Math.round(status.progress * 100)}% (${message}).`;
    case 'done':
      if (file && exportedVersion !== version) return changed;
      return file
        ? `${title} is saved and verified: ${file}`
        : `${title} was saved, but the file is gone; video.export saves it again.`;
    case 'failed':
      if (!project) return `The video could not be planned: ${reason}. video.make tries again.`;
      return `${title} could not be saved: ${reason}. video.export tries again.`;
    case 'cancelled':
      if (!project) return 'Planning the video was stopped. video.make starts it again.';
      return `Saving ${title} was stopped. video.export starts it again.`;
    case 'ready':
      return file && exportedVersion !== version
        ? changed
        : `${title} is planned and not saved yet; video.export saves it.`;
  }
}
