// What the pages are told of the offline recogniser.

export interface ByteProgress {
  loaded: number;
  total: number;
}

export interface LocalStatus {
  /** A model is loaded, and jobs are accepted. */
  ready: boolean;
  /** The model that was last started. */
  model: string;
  error: string;
  /** Of the download or the model load that is under way. */
  progress: ByteProgress | null;
  downloaded: string[];
  /** The model that `progress` is about, or the empty text. */
  downloading: string;
}

export interface LocalDownloadReply {
  ok: boolean;
  model: string;
  error?: string;
}
