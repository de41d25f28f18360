// What each part of the Wrap page is given.
import { type Sayable } from '../../../../shared/language/said.ts';
import type { Wrap } from '../../../../shared/meetings/wrap.ts';

export interface WrapSectionProps {
  wrap: Wrap;
  /** Shows the changed Wrap, unless the page has gone on to another meeting. */
  onWrap: (wrap: Wrap) => void;
  onFlash: (message: Sayable) => void;
}
