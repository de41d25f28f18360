// Makes a worker of the tests look to its libraries as it will in Electron. Some take that for a page.
Object.defineProperty(process, 'type', { value: 'utility' });
Object.defineProperty(process.versions, 'electron', { value: '45.0.0', enumerable: true });
