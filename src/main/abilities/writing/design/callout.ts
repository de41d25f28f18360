// A quote that stands out, with its name in the language of the document.
import { readCallout, type CalloutKind } from '../../../../shared/documents/callouts.ts';
import { hasRtlLetter } from '../../../../shared/language/direction.ts';
import { runsRtl } from '../../../../shared/language/mixed-text.ts';
import type { MarkdownBlock } from '../../../../shared/markdown/nodes.ts';
import { allTextIn } from '../text/spans.ts';
import type { Draft } from './draft.ts';

interface Callout {
  kind: CalloutKind;
  label: string;
  blocks: MarkdownBlock[];
}

export function calloutIn(quoted: readonly MarkdownBlock[], { rtl, callouts }: Draft): Callout | null {
  const callout = readCallout(quoted, runsRtl(allTextIn(quoted), rtl));
  if (!callout) return null;
  const label = hasRtlLetter(callout.label) ? callout.label : (callouts[callout.kind] ?? callout.label);
  return { ...callout, label };
}
