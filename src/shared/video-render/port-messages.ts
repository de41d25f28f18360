// What the main process and the encoding page say to each other over their port. Sizes are in pixels and times in
// seconds, unless a name ends in `Ms`. Frames count from 0.

/** The message with which a page is handed its port. */
export const VIDEO_PORT = 'dorvane-video-port';
