// Builds documents for the main process, which a long one would hold up.
import { parseMarkdown } from '../../../shared/markdown/parse.ts';
import { counted, splitWords } from '../../../shared/text/strings.ts';
import { serveWorker } from '../../core/workers/serve.ts';
import { type DocOptions, isCounted, prepareDraft } from './design/draft.ts';
import { likelyPages } from './design/fill.ts';
import { fittingDraft } from './design/fitting.ts';
import { footerTemplate } from './page/footer.ts';
import { pageOf } from './page/html.ts';
import { asMarkdown } from './text/dialect.ts';
import { spansOf, textsIn } from './text/spans.ts';
import { uprightPictures } from './text/upright.ts';
import { chartPictures } from './word/chart-pictures.ts';
import { docxOf } from './word/docx.ts';

export interface TextToWrite {
  markdown: string;
  options: DocOptions;
}

/** What the model is told of its own text, the date that it is given, and the pictures that it is to show. */
function describe({ markdown, options }: TextToWrite) {
  const blocks = parseMarkdown(markdown);
  const words = splitWords(markdown).length.toLocaleString('en-US');
  const headings = counted(blocks.filter(({ type }) => type === 'h').length, 'heading');
  const shown = textsIn(parseMarkdown(asMarkdown(markdown)));
  const pictures = shown.flatMap((runs) => spansOf(runs).flatMap(({ picture }) => picture ?? []));
  return {
    description: `${words} words, ${headings}, ${blocks.length} blocks.`,
    date: prepareDraft(markdown, options).date,
    pictures: [...new Set(pictures)],
  };
}

const api = {
  ready: (_: undefined) => true as const,
  describe,
  async docx({ markdown, options }: TextToWrite) {
    const charts = await chartPictures(prepareDraft(markdown, options));
    const pictures = { ...(await uprightPictures(options.pictures)), ...charts };
    const draft = fittingDraft(markdown, { ...options, pictures });
    return { bytes: docxOf(draft, options.author), pages: likelyPages(draft) };
  },
  page({ markdown, options }: TextToWrite) {
    const draft = prepareDraft(markdown, options);
    const { landscape } = draft;
    return {
      html: pageOf(draft),
      landscape,
      // Its letters were chosen for so many, and get smaller where the fonts that are there take more.
      most: options.pages ?? (draft.kind === 'notice' ? likelyPages(draft)[0] : undefined),
      ...(options.pageNumbers === true && isCounted(draft) && { footer: footerTemplate(draft) }),
    };
  },
};

export type DocumentWriterApi = typeof api;

serveWorker(api);
