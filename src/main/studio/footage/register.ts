// What the program's start needs of footage editing: its tools, and the card's way to its files and exports.
import { upperFirst } from '../../../shared/text/strings.ts';
import { registerTools } from '../../agent/tools/registry.ts';
import { clipFace, clipWords, footageEdits } from '../video-projects/slots.ts';
import { registerFootageIpc } from './handlers.ts';
import { footageToolSpecs } from './tools.ts';

export function registerFootage(): void {
  registerTools(footageToolSpecs);
  registerFootageIpc();
  clipWords.fill(async (path, signal) => {
    const { words } = await (await import('./opening/open-footage.ts')).openFootage(path, { signal });
    return words.flatMap(({ w, s, e, filler }, at) => {
      // Where the "Um," that a sentence began with is not shown, the next word begins it.
      const skipped = words[at - 1];
      const begins = skipped?.filler && /^\p{Lu}/u.test(skipped.w);
      return filler ? [] : [{ text: begins ? upperFirst(w) : w, s, e }];
    });
  });
  clipFace.fill(async (path, signal) => {
    const [{ openFootage }, { newEdl }, { peopleAcross, withFocus }] = await Promise.all([
      import('./opening/open-footage.ts'),
      import('./store/new-edl.ts'),
      import('./opening/find-focus.ts'),
    ]);
    const { reframe, sources } = await withFocus(newEdl(await openFootage(path, { signal })), { signal });
    const [source] = sources;
    return reframe.face && source ? { face: reframe.face, people: peopleAcross(source) } : null;
  });
  footageEdits.fill({
    loadEdl: async (id) => (await import('./store/edl-store.ts')).loadEdl(id),
    cancelExport: async (id) => (await import('./export/live-exports.ts')).cancelExport(id),
  });
}
