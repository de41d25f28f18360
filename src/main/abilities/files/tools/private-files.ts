// Which files a tool asks about before it reads them.
import { str } from '../../../agent/tools/arguments.ts';
import type { Tool } from '../../../agent/tools/tool.ts';
import { isPrivate } from '../../../core/files/guard.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';

/** What may hold passwords is asked about, unless the person has named the file or the run wrote it. */
export const asksToRead = (({ path }, mayUse) => {
  const place = resolvePath(str(path));
  return isPrivate(place) && !mayUse?.(place);
}) satisfies Tool['asks'];
