// The cuts alone, as a CMX 3600 edit list.
import { type NeutralTimeline, UNNAMED } from '../timeline/neutral-timeline.ts';
import { smpte } from '../timeline/notation.ts';

const LONGEST_TITLE = 70;

export function cmx3600({ name, fps, clips }: NeutralTimeline): string {
  const title = name.replace(/[^ -~]/gu, '_').slice(0, LONGEST_TITLE) || UNNAMED;
  const events = clips.flatMap(({ name: file, path, hasAudio, srcIn, recIn, frames }, at) => {
    const times = [srcIn, srcIn + frames, recIn, recIn + frames].map((time) => smpte(time, fps)).join(' ');
    const number = String(at + 1).padStart(3, '0');
    return [
      `${number}  AX       ${hasAudio ? 'AA/V' : 'V   '}  C        ${times}`,
      `* FROM CLIP NAME: ${file}`,
      `* SOURCE FILE: ${path}`,
      '',
    ];
  });
  return [`TITLE: ${title}`, 'FCM: NON-DROP FRAME', '', ...events].join('\r\n');
}
