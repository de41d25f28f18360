// The processes of the browsers that the helper extension can run in.

export const BROWSERS: readonly string[] = ['chrome', 'msedge', 'brave', 'vivaldi', 'opera', 'arc'];
