// The drawing page: holds one frame source, and marks each frame that it has drawn. The main process calls it by script.
import { MARKER_ROWS, markerColour } from '../../shared/video-render/frame-marker.ts';
import { type FrameSource, frameSourceFor, type SourceFacts } from './sources/registry.ts';

interface LoadSpec {
  kind: string;
  payload: unknown;
  width: number;
  height: number;
  fps: number;
  /** Nothing is painted behind the picture. */
  transparent?: boolean;
}

let source: FrameSource | undefined;
let marker: HTMLElement | undefined;

function place(element: HTMLElement, top: number, width: number, height: number): void {
  Object.assign(element.style, {
    position: 'absolute',
    left: '0',
    top: `${top}px`,
    width: `${width}px`,
    height: `${height}px`,
    overflow: 'hidden',
  });
}

function sizePage({ width, height, transparent }: LoadSpec): void {
  for (const element of [document.documentElement, document.body]) {
    Object.assign(element.style, {
      width: `${width}px`,
      height: `${height + MARKER_ROWS}px`,
      margin: '0',
      overflow: 'hidden',
      background: transparent ? 'transparent' : 'black',
    });
  }
  document.body.style.position = 'relative';
}

async function load(spec: LoadSpec): Promise<SourceFacts> {
  const { kind, payload, width, height, fps } = spec;
  sizePage(spec);
  source?.destroy();
  source = undefined;
  document.body.replaceChildren();

  const box = document.createElement('div');
  place(box, 0, width, height);
  marker = document.createElement('div');
  place(marker, height, width, MARKER_ROWS);
  marker.style.background = 'black';
  document.body.append(box, marker);

  const factory = frameSourceFor(kind);
  if (!factory) throw new Error(`no frame source called ${kind}`);
  source = factory(payload, { box, width, height, fps });
  return source.load();
}

async function frame(number: number): Promise<number> {
  if (!source || !marker) throw new Error('not loaded');
  await source.frame(number);
  marker.style.background = `rgb(${markerColour(number).join()})`;
  return number;
}

export const renderRole = { load, frame };
