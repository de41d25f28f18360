// How frames, texts and places are written in the files that editors read.

export { escapeXml as xmlEscape } from '../../../../shared/text/escape-xml.ts';

/** The last part of a path of any system. */
export function baseName(path: string): string {
  return path.slice(Math.max(path.lastIndexOf('/'), path.lastIndexOf('\\')) + 1) || path;
}

export function msToFrames(ms: number, fps: number): number {
  return Math.round((ms * fps) / 1000);
}

/** "00:01:00:00", counting every frame. */
export function smpte(frames: number, fps: number): string {
  const count = Math.max(0, Math.round(frames));
  const rate = Math.round(fps);
  const seconds = Math.floor(count / rate);
  const fields = [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60, seconds % 60, count % rate];
  return fields.map((field) => String(field).padStart(2, '0')).join(':');
}

/** "C:\Users\me\My clip.mp4" is at file:///C:/Users/me/My%20clip.mp4, and "\\server\a.mp4" at file://server/a.mp4. */
export function fileUrl(path: string): string {
  const slashed = path.toWellFormed().replaceAll('\\', '/');
  const encoded = (part: string) => part.split('/').map(encodeURIComponent).join('/');
  const [, drive, inDrive = ''] = /^([a-z]):(\/.*)$/is.exec(slashed) ?? [];
  if (drive) return `file:///${drive.toUpperCase()}:${encoded(inDrive)}`;
  const place = encoded(slashed.replace(/^\/+/, ''));
  return slashed.startsWith('//') ? `file://${place}` : `file:///${place}`;
}

/** Premiere writes a drive's colon as a code, and names the computer. */
export function premiereUrl(path: string): string {
  return fileUrl(path).replace(/^file:\/\/\/([A-Z]):/, 'file://localhost/$1%3a');
}

/** The name of one picture: "frame_%05d.png" with 7 gives "frame_00007.png". */
export function sequenceFile(pattern: string, number: number): string {
  return pattern.replace(/%0?(\d*)d/, (_, width: string) => String(number).padStart(Number(width), '0'));
}
