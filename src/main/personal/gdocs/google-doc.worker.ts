// Converts Markdown away from the main process: a long text takes a tenth of a second and more.
import { serveWorker } from '../../core/workers/serve.ts';
import { titleFor } from './paragraphs.ts';
import { batches, type DocsConversion, markdownToDoc } from './requests.ts';

export interface GoogleDocApi {
  /** Thousands of requests would hold the main process as they arrive, so each batch comes as JSON. */
  convert(input: {
    markdown: string;
    index: number;
    separate: boolean;
  }): Omit<DocsConversion, 'requests'> & { batches: string[]; title: string };
}

serveWorker<GoogleDocApi>({
  convert({ markdown, index, separate }) {
    const { requests, ...rest } = markdownToDoc(markdown, index, { separate });
    const title = titleFor(markdown, '');
    return { ...rest, title, batches: batches(requests).map((batch) => JSON.stringify(batch)) };
  },
});
