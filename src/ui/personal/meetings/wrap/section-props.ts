// What each part of the Wrap page is given.
import type { Wrap } from '../../../../shared/meetings/wrap.ts';

export interface WrapSectionProps {
  wrap: Wrap;
  /** Shows the changed Wrap, unless the page has gone on to another meeting. */
  onWrap: (wrap: Wrap) => void;
  /** A sentence for the user, in English. */
  onFlash: (message: string) => void;
}
