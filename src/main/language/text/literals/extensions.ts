// The file extensions that make a literal a file name.
import { wordSet } from '../../../../shared/text/word-sets.ts';

const KNOWN_EXTENSIONS = wordSet(`
  png jpg jpeg gif webp svg ico bmp heic tiff pdf doc docx xls xlsx ppt pptx csv txt rtf md markdown mp3 wav flac m4a
  ogg aac mp4 mov avi mkv webm wmv zip rar tar gz 7z iso dmg exe msi apk deb dll so dylib jar bin msix appx js jsx ts
  tsx json html htm css scss sass less py rb go rs java kt swift cpp hpp cs php sh bat ps1 yml yaml toml ini env lock
  sql xml log psd fig sketch blend obj fbx`);

export function isKnownExtension(word: string): boolean {
  return KNOWN_EXTENSIONS.has(word.toLowerCase());
}

export function endsWithExtension(literal: string): boolean {
  return literal.includes('.') && isKnownExtension(literal.slice(literal.lastIndexOf('.') + 1));
}

export function lowerCaseExtension(literal: string): string {
  const dot = literal.lastIndexOf('.');
  return endsWithExtension(literal) ? literal.slice(0, dot) + literal.slice(dot).toLowerCase() : literal;
}
