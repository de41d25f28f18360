// What the system knows about the network.

export interface Network {
  isOnline(): boolean;
  /** The system's proxy for an address, as a PAC result: "DIRECT" or "PROXY host:port; ...". */
  resolveProxy(url: string): Promise<string>;
  /**
   * Has the page engine try these DNS-over-HTTPS servers before the system's resolver. Absent on a host whose pages
   * reach nothing but loopback.
   */
  useSecureDns?(servers: string[]): void;
}
