// The content-security policies of the pages and of the video page. They load from files, which have no headers, so
// each gets its own when it is built, in a meta element before all else.
import type { Plugin } from 'vite';

const DEVELOPMENT_SERVER = 'http://127.0.0.1:5173 ws://127.0.0.1:5173';

const RENDERER_CSP = [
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

/** It draws the user's own pictures and recordings, and reaches nothing else. Its AAC encoder is WebAssembly. */
export const VIDEO_PAGE_CSP = [
  "default-src 'none'",
  "script-src 'self' blob: 'wasm-unsafe-eval'",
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

const POLICIES: Record<string, string> = {
  '/index.html': RENDERER_CSP,
  '/video-render.html': VIDEO_PAGE_CSP,
};

export const contentSecurityPolicy: Plugin = {
  name: 'content-security-policy',
  transformIndexHtml(_html, { path, server }) {
    const policy = POLICIES[path];
    if (policy === undefined) throw new Error(`The page ${path} has no content-security policy.`);
    // While developing, React's refresh starts from an inline script.
    const content = server ? policy.replace("script-src 'self'", "$& 'unsafe-inline'") : policy;
    return [
      {
        tag: 'meta',
        attrs: { 'http-equiv': 'Content-Security-Policy', content },
        injectTo: 'head-prepend',
      },
    ];
  },
};
