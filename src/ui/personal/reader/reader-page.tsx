// The Read aloud page: the shelf, or the book that is open.
import { LoadingState } from '../../kit/status/states.tsx';
import { Page } from '../../kit/layout/page.tsx';
import { BookShelf } from './book-shelf.tsx';
import { ReadingView } from './reading-view.tsx';
import { useReaderPlayback } from './use-reader-playback.ts';

export function ReaderPage() {
  const playback = useReaderPlayback();
  const { reader } = playback;
  if (reader) return <ReadingView key={reader.id} reader={reader} playback={playback} />;
  return <Page width="narrow">{reader === null ? <BookShelf /> : <LoadingState />}</Page>;
}
