// Builds documents for the main process, which a long one would hold up.
import { counted, countMatches, splitWords } from '../../../shared/text/strings.ts';
import { serveWorker } from '../../core/workers/serve.ts';
import { type DocOptions, prepareDraft } from './design/draft.ts';
import { isRtl } from '../../../shared/language/direction.ts';
import { parseMarkdown, titleOf } from './markdown/blocks.ts';
import { plainText } from './markdown/inline.ts';
import { footerTemplate } from './page/footer.ts';
import { markdownToHtml } from './page/html.ts';
import { markdownToDocx } from './word/docx.ts';

export interface TextToWrite {
  markdown: string;
  options: DocOptions;
}

/** What the model is told of its own text, the title that it has, and the date that it is given. */
function describe({ markdown, fileName, kind }: { markdown: string; fileName: string; kind: string }) {
  const blocks = parseMarkdown(markdown);
  const draft = prepareDraft(markdown, { kind });
  const words = splitWords(markdown).length.toLocaleString('en-US');
  const headings = counted(countMatches(markdown, /^#{1,6}\s/gm), 'heading');
  return {
    title: titleOf(blocks) || plainText(fileName),
    description: `${words} words, ${headings}, ${blocks.length} blocks.`,
    hasOwnTitle: draft.hasOwnTitle,
    date: draft.kind === 'cv' ? '' : draft.date,
  };
}

const api = {
  ready: (_: undefined) => true as const,
  describe,
  docx: ({ markdown, options }: TextToWrite) => markdownToDocx(markdown, options),
  page({ markdown, options }: TextToWrite) {
    const title = options.title?.trim() || titleOf(parseMarkdown(markdown)) || '';
    return {
      html: markdownToHtml(markdown, options),
      ...(options.pageNumbers === true && { footer: footerTemplate(title, isRtl(markdown)) }),
    };
  },
};

export type DocumentWriterApi = typeof api;

serveWorker(api);
