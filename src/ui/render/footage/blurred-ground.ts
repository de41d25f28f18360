// What a recording of another shape leaves of the frame shows the same picture, large and out of focus: an edit has no page
// of its own colours that it could stand on.

/** In pixels. It is out of focus, so a few are enough, and they cost no time. */
const GROUND_SIDE = 96;
/** Dark enough for white texts, whatever the picture. */
const DARK = 'brightness(0.55) saturate(1.4)';
/** So that the blur's clear edge lies outside. */
const GROUND_ENLARGED = 1.25;

export const groundPixels = ({ w, h }: { w: number; h: number }) => ({
  width: Math.round((GROUND_SIDE * w) / Math.max(w, h)),
  height: Math.round((GROUND_SIDE * h) / Math.max(w, h)),
});

/** Whether there was anything to draw. */
export function drawBlurred(
  ground: HTMLCanvasElement,
  picture: HTMLCanvasElement,
  look: string = DARK,
): boolean {
  const [across, down] = [picture.width, picture.height];
  const brush = ground.getContext('2d');
  if (!brush || !across || !down) return false;
  const { width, height } = ground;
  const scale = GROUND_ENLARGED * Math.max(width / across, height / down);
  const [w, h] = [scale * across, scale * down];
  brush.filter = `blur(4px) ${look}`;
  brush.drawImage(picture, (width - w) / 2, (height - h) / 2, w, h);
  return true;
}
