// Runs before each file of unit tests. A test that moves the date lets time pass: the computer has then been on for longer,
// and nobody has set its clock.
import os from 'node:os';

os.uptime = () => Date.now() / 1000;
