// Our pages ask for a capture source by its id, as Electron has it. Chromium keeps that form for extensions, and
// can be told to hand over only the first screen without asking the user.
import { asRecord, asString, isFiniteNumber } from '../../../shared/basics/records.ts';

const FIRST_SCREEN = 'screen:0:0';

export function offerScreenCapture(): void {
  const { mediaDevices } = navigator;
  const getUserMedia = mediaDevices.getUserMedia.bind(mediaDevices);
  mediaDevices.getUserMedia = async (constraints) => {
    const asked = asRecord(asRecord(constraints?.video).mandatory);
    if (asked.chromeMediaSource !== 'desktop') return getUserMedia(constraints);
    if (constraints?.audio || asString(asked.chromeMediaSourceId, FIRST_SCREEN) !== FIRST_SCREEN) {
      throw new DOMException(
        'Only the first screen, without sound, can be recorded here',
        'NotSupportedError',
      );
    }
    const atMost = (limit: unknown) => (isFiniteNumber(limit) ? { max: limit } : undefined);
    return mediaDevices.getDisplayMedia({
      video: {
        width: atMost(asked.maxWidth),
        height: atMost(asked.maxHeight),
        frameRate: atMost(asked.maxFrameRate),
      },
    });
  };
}
