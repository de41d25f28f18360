// Channels of music recognition and of videos.
import { call, send, subscription } from '../member.ts';

export const song = {
  onListen: subscription('song:listen'),
  onCancel: subscription('song:cancel'),
  onFinish: subscription('song:finish'),
  chunk: send('song:chunk', 'captureId', 'source', 'samples'),
  heard: send('song:heard', 'captureId', 'captures'),
  failed: send('song:failed', 'captureId', 'error'),
  onDecode: subscription('song:decode'),
  decoded: send('song:decoded', 'decodeId', 'samples', 'error'),
  library: call('song:library'),
  pickLibrary: call('song:pick-library'),
  indexLibrary: call('song:index-library'),
  onCircle: subscription('song:circle'),
};

export const video = {
  media: call('video:media', 'videoKind', 'videoId'),
  act: call('video:act', 'videoKind', 'videoId', 'action'),
};
