// The renderer looks at the browser's name as it loads; before version 21 Node has none. Import this first.
if (!('navigator' in globalThis)) Object.assign(globalThis, { navigator: { userAgent: '' } });
