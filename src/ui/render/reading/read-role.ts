// The reading page: looks into one of the user's recordings. The main process calls it by script.
import { errorMessage } from '../../../shared/basics/errors.ts';
import { shrinkPicture, toJpeg } from './pictures.ts';
import { probeVideo } from './probe-video.ts';
import { cutSound, measureSound, openSound, takeBytes } from './sound-pieces.ts';
import {
  averageColour,
  findFocus,
  grabStills,
  measureDetail,
  openVideo,
  skimMotion,
  thumbnails,
} from './video-frames.ts';

/** A script's failure loses its message on some hosts, so it is handed over as a value. */
function answering<Given extends unknown[], Value>(action: (...given: Given) => Promise<Value>) {
  return (...given: Given) =>
    action(...given).then(
      (value) => ({ value }),
      (error: unknown) => ({ error: errorMessage(error) }),
    );
}

export const readRole = {
  openSound: answering(openSound),
  cutSound: answering(cutSound),
  takeBytes: answering(takeBytes),
  measureSound: answering(measureSound),
  probeVideo: answering(probeVideo),
  openVideo: answering(openVideo),
  skimMotion: answering(skimMotion),
  thumbnails: answering(thumbnails),
  grabStills: answering(grabStills),
  findFocus: answering(findFocus),
  measureDetail: answering(measureDetail),
  averageColour: answering(averageColour),
  shrinkPicture: answering(shrinkPicture),
  toJpeg: answering(toJpeg),
};
