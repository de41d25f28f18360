// The part of the `x11` package that is called, here and to press keys. The package ships no types.
declare module 'x11' {
  /** Returning true tells the library that an error has been dealt with. */
  export type Reply<T> = (error: Error | null, value: T) => boolean;

  /** Each kind of event fills only its own fields. */
  export interface XEvent {
    name: string;
    wid: number;
    /** In ConfigureNotify, the window that changed. */
    wid1: number;
    parent: number;
    overrideRedirect: boolean | number;
    width: number;
    height: number;
    atom: number;
    state: number;
    mode: number;
    detail: number;
    keycode: number;
    time: number;
    requestor: number;
    selection: number;
    owner: number;
    target: number;
    property: number;
  }

  export interface Property {
    type: number;
    data: Buffer;
  }

  interface Area {
    x: number;
    y: number;
    width: number;
    height: number;
  }

  export interface Extensions {
    fixes: {
      SelectionEventMask: { SetSelectionOwner: number };
      SelectSelectionInput(window: number, selection: number, mask: number): void;
    };
    shape: {
      Op: { Set: number };
      Kind: { Bounding: number; Input: number };
      Rectangles(op: number, kind: number, window: number, x: number, y: number, areas: number[][]): void;
      Mask(op: number, kind: number, window: number, x: number, y: number, bitmap: number): void;
    };
    sync: {
      TestType: { NegativeTransition: number };
      ListSystemCounters(reply: Reply<{ counter: number; name: string }[]>): void;
      CreateAlarm(
        id: number,
        alarm: { counter: number; value: number; testType: number; delta: number; events: boolean },
      ): void;
    };
    xinerama: { QueryScreens(reply: Reply<Area[]>): void };
    xtest: {
      KeyPress: number;
      KeyRelease: number;
      FakeInput(type: number, code: number, time: number, window: number, x: number, y: number): void;
    };
    'screen-saver': { QueryInfo(root: number, reply: Reply<{ idle: number }>): void };
  }

  type Attributes = { eventMask?: number; overrideRedirect?: number };

  export interface Client {
    atoms: Record<string, number>;
    atom_names: Record<number, string>;
    on(event: 'event', listener: (event: XEvent) => void): void;
    readonly stream: import('node:stream').Duplex;
    on(event: 'error', listener: (error?: Error) => void): void;
    require<Name extends keyof Extensions>(name: Name, reply: Reply<Extensions[Name]>): void;
    terminate(): void;
    AllocID(): number;
    CreateWindow(
      window: number,
      parent: number,
      x: number,
      y: number,
      width: number,
      height: number,
      border: number,
      depth: number,
      kind: number,
      visual: number,
      attributes: Attributes,
    ): void;
    ChangeWindowAttributes(window: number, attributes: Attributes): void;
    ConfigureWindow(window: number, area: Partial<Area>): void;
    ConfigureWindow(window: number, place: { sibling: number; stackMode: number }): void;
    DestroyWindow(window: number): void;
    MapWindow(window: number): void;
    UnmapWindow(window: number): void;
    /** Until it is let go, the server serves nobody else. */
    GrabServer(): void;
    UngrabServer(): void;
    RaiseWindow(window: number): void;
    ReparentWindow(window: number, parent: number, x: number, y: number): void;
    QueryTree(window: number, reply: Reply<{ parent: number; children: number[] }>): void;
    GetWindowAttributes(window: number, reply: Reply<{ mapState: number }>): void;
    GetGeometry(window: number, reply: Reply<{ width: number; height: number }>): void;
    TranslateCoordinates(
      from: number,
      to: number,
      x: number,
      y: number,
      reply: Reply<{ destX: number; destY: number }>,
    ): void;
    InternAtom(onlyIfExists: boolean, name: string, reply: Reply<number>): void;
    GetAtomName(atom: number, reply: Reply<string>): void;
    ChangeProperty(
      mode: number,
      window: number,
      name: number,
      type: number,
      bits: 8 | 32,
      data: Buffer | number[],
    ): void;
    GetProperty(
      remove: number,
      window: number,
      name: number,
      type: number,
      offset: number,
      words: number,
      reply: Reply<Property>,
    ): void;
    DeleteProperty(window: number, name: number): void;
    SetSelectionOwner(owner: number, selection: number, time: number): void;
    GetSelectionOwner(selection: number, reply: Reply<number>): void;
    ConvertSelection(
      requestor: number,
      selection: number,
      target: number,
      property: number,
      time: number,
    ): void;
    SendEvent(
      to: number,
      propagate: number,
      mask: number,
      event: { name: string; [field: string]: unknown },
    ): void;
    SendClientMessage(to: number, about: number, type: number, bits: 32, data: number[]): void;
    SetInputFocus(window: number, revertTo: number): void;
    /** Zero ends a blank screen and starts the idle time afresh. */
    ForceScreenSaver(activate: 0 | 1): void;
    GrabKey(
      window: number,
      ownerEvents: boolean,
      modifiers: number,
      code: number,
      pointerMode: number,
      keyboardMode: number,
    ): void;
    UngrabKey(window: number, code: number, modifiers: number): void;
    UngrabKeyboard(time: number): void;
    /** A bit for each key that is down. */
    QueryKeymap(reply: Reply<Buffer>): void;
    GetInputFocus(reply: Reply<{ focus: number }>): void;
    QueryPointer(window: number, reply: Reply<{ rootX: number; rootY: number; keyMask: number }>): void;
    /** The symbols of each of `count` keys. */
    GetKeyboardMapping(firstCode: number, count: number, reply: Reply<number[][]>): void;
    GetImage(
      format: number,
      window: number,
      x: number,
      y: number,
      width: number,
      height: number,
      planes: number,
      reply: Reply<{ data: Buffer }>,
    ): void;
  }

  export interface Display {
    client: Client;
    screen: [{ root: number }];
  }

  type Mask =
    | 'StructureNotify'
    | 'SubstructureNotify'
    | 'SubstructureRedirect'
    | 'PropertyChange'
    | 'FocusChange';

  const x11: {
    createClient(
      options: { display: string; shm: false },
      reply: (error: Error | null, display: Display) => void,
    ): Client;
    eventMask: Record<Mask, number>;
  };
  export default x11;
}
