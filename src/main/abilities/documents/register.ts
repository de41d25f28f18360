// Documents are read on demand, so there is nothing to start.
import { shutdownPdfReader } from './document-worker.ts';
import { discardPrivateTexts } from './materialise.ts';

export function stopDocuments(): Promise<void> {
  shutdownPdfReader();
  return discardPrivateTexts();
}
