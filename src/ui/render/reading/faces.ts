// Finds the faces in single pictures. The network comes with its weights, so nothing is fetched. It is loaded only when
// a recording is framed anew.
import manifest from '@vladmandic/face-api/model/tiny_face_detector_model-weights_manifest.json';
import weightsUrl from '@vladmandic/face-api/model/tiny_face_detector_model.bin?url';
import { tf, TinyFaceDetector } from '@vladmandic/face-api';
import type { Box } from '../../../shared/video/footage/edl.ts';

/**
 * The side of the picture that the network looks at, and how sure it has to be. With fewer pixels it takes clothes for
 * faces.
 */
const LOOK = { inputSize: 320, scoreThreshold: 0.4 };
/** Takes twice as long, and finds each of several people, also those whose head is tilted. */
const LOOK_FOR_ALL = { inputSize: 512, scoreThreshold: 0.4 };
/**
 * For where it then finds none. A face that fills the picture is one only with something around it, so the picture gets
 * a border, a quarter of its size on each side.
 */
const LOOK_FROM_AFAR = { inputSize: 224, scoreThreshold: 0.5 };
const BORDER = 0.25;

let loading: Promise<TinyFaceDetector> | undefined;

const entries = manifest.flatMap(({ weights }) =>
  weights.map(({ name, shape, quantization: { scale, min } }) => ({
    name,
    shape,
    dtype: 'float32' as const,
    quantization: { dtype: 'uint8' as const, scale, min },
  })),
);

async function load(): Promise<TinyFaceDetector> {
  // Getting a graphics card ready takes longer than a few small pictures do without one. The package's types leave it out.
  if ('setBackend' in tf && typeof tf.setBackend === 'function') await tf.setBackend('cpu');
  const weights = await (await fetch(weightsUrl)).arrayBuffer();
  const detector = new TinyFaceDetector();
  detector.loadFromWeightMap(tf.io.decodeWeights(weights, entries));
  return detector;
}

async function locate({ data, width, height }: ImageData, border: number, look: typeof LOOK): Promise<Box[]> {
  const detector = await (loading ??= load());
  const [left, top] = [Math.round(border * width), Math.round(border * height)];
  const [wide, high] = [width + 2 * left, height + 2 * top];
  const colours = new Int32Array(wide * high * 3);
  for (let pixel = 0; pixel < width * height; pixel++) {
    const at = (Math.floor(pixel / width) + top) * wide + (pixel % width) + left;
    for (let part = 0; part < 3; part++) colours[3 * at + part] = data[4 * pixel + part] ?? 0;
  }
  const picture = tf.tensor3d(colours, [high, wide, 3], 'int32');
  try {
    const faces = await detector.locateFaces(picture, look);
    return faces.map(({ box }) => ({
      x: (box.x - left) / width,
      y: (box.y - top) / height,
      w: box.width / width,
      h: box.height / height,
    }));
  } finally {
    picture.dispose();
  }
}

/** The largest first, as shares of the picture. One that reaches out of it keeps its size. */
export async function facesIn(picture: ImageData, findsAll = false): Promise<Box[]> {
  const near = await locate(picture, 0, findsAll ? LOOK_FOR_ALL : LOOK);
  const faces = near.length > 0 ? near : await locate(picture, BORDER, LOOK_FROM_AFAR);
  return faces.sort((one, other) => other.w * other.h - one.w * one.h);
}
