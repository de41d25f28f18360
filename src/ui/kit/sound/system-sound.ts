// Recording what the computer itself plays.

/** What helps a voice changes the music, and on Linux the gain control turns the system's own recording down for good. */
export const UNPROCESSED = { echoCancellation: false, noiseSuppression: false, autoGainControl: false };

/** The main process chooses the source, so nobody is asked. The picture only comes with it. */
export async function captureSystemAudio(): Promise<MediaStream> {
  const stream = await navigator.mediaDevices.getDisplayMedia({ video: true, audio: UNPROCESSED });
  for (const picture of stream.getVideoTracks()) picture.stop();
  return stream;
}
