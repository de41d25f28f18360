// Desktop notifications.

export interface Notice {
  title: string;
  body: string;
  silent?: boolean;
  onClick?: () => void;
}

export interface Notifications {
  isSupported(): boolean;
  show(notice: Notice): void;
}
