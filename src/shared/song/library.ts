// The state of the user's music folder, as far as songs are recognised by it.

export interface SongLibraryStatus {
  /** Empty when none was chosen. */
  folder: string;
  tracks: number;
  indexing: boolean;
  /** Files looked at and files found, in the pass that runs or the last one. */
  done: number;
  total: number;
}
