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
/** For where it then finds none, as with a face that fills half the picture, which is too large for it. */
const LOOK_FROM_AFAR = { inputSize: 224, scoreThreshold: 0.5 };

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

/** The largest first, as shares of the picture. */
export async function facesIn({ data, width, height }: ImageData): Promise<Box[]> {
  const detector = await (loading ??= load());
  const colours = new Int32Array(width * height * 3);
  for (let pixel = 0; pixel < width * height; pixel++)
    for (let part = 0; part < 3; part++) colours[3 * pixel + part] = data[4 * pixel + part] ?? 0;
  const picture = tf.tensor3d(colours, [height, width, 3], 'int32');
  try {
    const near = await detector.locateFaces(picture, LOOK);
    const faces = near.length > 0 ? near : await detector.locateFaces(picture, LOOK_FROM_AFAR);
    const boxes = faces.map(({ box }) => ({
      x: box.x / width,
      y: box.y / height,
      w: box.width / width,
      h: box.height / height,
    }));
    return boxes.sort((one, other) => other.w * other.h - one.w * one.h);
  } finally {
    picture.dispose();
  }
}
