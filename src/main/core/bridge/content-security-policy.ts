// The content-security policies of the pages and of the video page. They load from files, which have no headers, so
// `ui/index.html` and `ui/video-render.html` carry copies in a meta element; a test keeps them the same.

const DEVELOPMENT_SERVER = 'http://127.0.0.1:5173 ws://127.0.0.1:5173';

export const RENDERER_CSP = [
  "default-src 'none'",
  "script-src 'self' blob:",
  "style-src 'self' 'unsafe-inline'",
  "font-src 'self' data:",
  "img-src 'self' data: blob:",
  "media-src 'self' data: blob:",
  `connect-src 'self' data: blob: ${DEVELOPMENT_SERVER}`,
  "worker-src 'self' blob:",
  "frame-src 'none'",
  "object-src 'none'",
  "base-uri 'none'",
  "form-action 'none'",
].join('; ');

/** It draws the user's own pictures and recordings, and reaches nothing else. */
export const VIDEO_PAGE_CSP = [
  "default-src 'none'",
  "script-src 'self' blob:",
  "style-src 'self' 'unsafe-inline'",
  "font-src 'self' data:",
  "img-src 'self' data: blob: file: dorvane-media:",
  "media-src 'self' data: blob: file: dorvane-media:",
  "connect-src 'self' data: blob: dorvane-media:",
  "worker-src 'self' blob:",
  "frame-src 'none'",
  "object-src 'none'",
  "base-uri 'none'",
  "form-action 'none'",
].join('; ');
