// The half of pdf.js that parses. It ships without types, and is only imported for its effect.
declare module 'pdfjs-dist/legacy/build/pdf.worker.mjs';
