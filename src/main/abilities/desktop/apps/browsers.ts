// The browsers that the helper extension can run in, by their processes.

export const HELPER_BROWSERS: readonly string[] = ['chrome', 'msedge', 'brave', 'vivaldi', 'opera', 'arc'];
