// Keeps the part of memory small in which new objects lie until the garbage collector has seen whether they last. V8
// doubles it again and again, to 128 MB, and holds the event loop each time while it fills the new part. A program that
// mostly waits gains nothing by that. An entry file imports this, and loads the others only then: their loading alone
// makes it grow to eight times its size.
import v8 from 'node:v8';

v8.setFlagsFromString('--semi-space-growth-factor=1');

// Once little happens, V8 tidies the memory up. Moving everything together as well would give back a few megabytes more,
// and hold the event loop for twice as long.
v8.setFlagsFromString('--no-memory-reducer-favors-memory');
