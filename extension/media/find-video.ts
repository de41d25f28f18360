// The video that a person would mean: the largest one in view.

function shownArea(video: HTMLVideoElement): number {
  const { left, top, right, bottom } = video.getBoundingClientRect();
  const width = Math.min(right, innerWidth) - Math.max(left, 0);
  const height = Math.min(bottom, innerHeight) - Math.max(top, 0);
  return Math.max(0, width) * Math.max(0, height);
}

const hasSource = (video: HTMLVideoElement) =>
  video.src !== '' ||
  video.currentSrc !== '' ||
  video.srcObject !== null ||
  video.querySelector('source') !== null;

export function findVideo(): HTMLVideoElement | undefined {
  const videos = Array.from(document.querySelectorAll('video')).filter(hasSource);
  return videos.toSorted((one, other) => shownArea(other) - shownArea(one))[0];
}

/** How much of this frame a video fills, for choosing among a page's frames. 0 without a video. */
export function videoWeight(): number {
  const video = findVideo();
  return video ? 1 + shownArea(video) : 0;
}
