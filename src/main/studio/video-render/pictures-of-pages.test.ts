import { expect, it, vi } from 'vitest';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { RawPainter } from '../../../../test/support/video/raw-painter.ts';
import { validateSchema } from '../video/storyboard/schema.ts';
import { fitTimeline } from '../video/timing/fit-timeline.ts';
import { picturesOfPages } from './pictures-of-pages.ts';

const host = useFakeHost();

it('draws each page once it is complete, small, and without the rows that carry its number', async () => {
  const painters: RawPainter[] = [];
  vi.spyOn(host().studio, 'openPainter').mockImplementation((options) => {
    const painter = new RawPainter(options);
    painters.push(painter);
    return painter;
  });
  const scenes = Array.from({ length: 20 }, (_, at) => ({ t: 'title_card', slots: { title: `Page ${at}` } }));
  const { storyboard } = validateSchema({ meta: { format: '4:5' }, scenes });
  const timeline = fitTimeline(storyboard, { projectId: 'v1' });
  const project = {
    id: 'v1',
    createdAt: 0,
    request: '',
    storyboard,
    facts: [],
    assets: [],
    source: { kind: 'prompt', digested: false },
    brand: null,
    dir: '',
  } as const;
  const pages = await picturesOfPages({ ...project, facts: [], assets: [] }, timeline);
  expect(pages).toHaveLength(Math.min(16, timeline.scenes.length));
  const [first] = timeline.scenes;
  expect(pages[0]?.at).toBeLessThan((first?.dur ?? 0) / timeline.fps);
  const picture = await host().images.decode(Buffer.from(pages[0]?.dataUrl.split(',')[1] ?? '', 'base64'));
  expect(picture?.size).toEqual({ width: 360, height: 450 });
  expect(painters.map((painter) => painter.isClosed())).toEqual([true]);
});
