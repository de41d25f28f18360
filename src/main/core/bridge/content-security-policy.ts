// The page bundle's content-security policy. Pages load from files, which have no headers, so `ui/index.html`
// carries a copy in a meta element; a test keeps the two the same.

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
