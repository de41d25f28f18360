// Desktop notifications.

export interface Notice {
  title: string;
  body: string;
  silent?: boolean;
  onClick?: () => void;
  /** The system took the notice and then could not show it. Only Windows tells. */
  onFailed?: (reason: string) => void;
}

export interface Notifications {
  isSupported(): boolean;
  show(notice: Notice): void;
}
