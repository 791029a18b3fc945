/**
 * The most that each figure may be, by benchmark. It is at most about twice what a quiet machine takes, so that a
 * figure that has doubled shows; where people notice only so much, or the figure compares two things, it is that.
 */
export const bars = {
  ai: {
    '100 actors decide': [0.4, 'ms'],
    'key press in 5,000 rows': [7, 'ms'],
    'the same until the next frame': [50, 'ms'],
    'training cycle on iris, with its charts': [40, 'ms'],
  },
  appearance: {
    'another theme': [40, 'ms'],
    'another language': [100, 'ms'],
  },
  cloud: {
    'the save, in bare uploads': [2, 'times'],
    'longest stall (0: none reached 50 ms)': [50, 'ms'],
    '1,000 more changes in a frame': [0.4, 'ms'],
    // One more than ten may fall on the edge of the time that is counted.
    'their messages': [11, 'a second'],
    'increments lost or doubled': [0, ''],
  },
  document: {
    'an edit': [0.7, 'ms'],
  },
  files: {
    'bring 10,000 blocks of version 11 up to date': [500, 'ms'],
    'find unsaved changes, 300 images': [25, 'ms'],
    'open 300 images': [5000, 'ms'],
  },
  hardware: {
    get_analog_port_value: [0.3, 'µs'],
    is_button_pressed: [1, 'µs'],
  },
  leaks: {
    'heap growth': [30, 'MB'],
    'workers left behind': [0, ''],
    'sockets left behind': [0, ''],
    'tracks left behind': [0, ''],
  },
  materials: {
    'first tiles, at the first opening': [180, 'ms'],
    'longest stall while all tiles pass': [50, 'ms'],
  },
  midi: {
    'a frame of dragging among 2,000 notes': [2.5, 'ms'],
    'backing track from notes after 3 minutes': [20, 'ms'],
    'play line from notes after 3 minutes': [20, 'ms'],
    'all instruments and tracks, decoded': [150, 'MB'],
  },
  painter: {
    'brush step beside 500 strokes': [2, 'ms'],
    '500 strokes and their undo history': [20, 'MB'],
    'undo beside 500 strokes': [70, 'ms'],
    'last 500 of 2,000 steps against the first': [1.5, 'times'],
    'lifting the pen': [200, 'ms'],
    'wand click on 2048 × 2048': [150, 'ms'],
    'opening an actor with 50 styles': [1000, 'ms'],
  },
  physics: {
    'frame with 100 rigid bodies': [2.5, 'ms'],
    "the same against the engine's step alone": [1.5, 'times'],
    'frame with 4 soft bodies': [6, 'ms'],
    'heap growth': [4, 'MB'],
  },
  plyk: {
    'load and draw 1,000 records': [100, 'ms'],
    'load and draw 3,000 records': [160, 'ms'],
    '3,000 records against 1,000': [3.3, 'times'],
    '200 undrawn blocks': [1.5, 'ms'],
    '95 % of frames, 5,000 blocks': [33.4, 'ms'],
    '5,000 blocks against 100': [1.5, 'times'],
    'work of the page in a frame': [5, 'ms'],
  },
  run: {
    'first start of 50 actors with 2,000 blocks': [100, 'ms'],
    'each start after it': [40, 'ms'],
    'frame with 300 moving clones': [1.2, 'ms'],
    'frame with 300 clones that look for a touch': [4.5, 'ms'],
  },
  search: {
    'first search in 20,000 blocks': [600, 'ms'],
    'its longest stall': [50, 'ms'],
    'next search': [90, 'ms'],
    'first search in the toolbox': [300, 'ms'],
    'longest stall of that': [100, 'ms'],
    'code of 1,000 blocks after an edit': [50, 'ms'],
  },
  slow_processor: {
    start: [20, 'times'],
    'open a Scratch file of 5,000 blocks and 240 images': [60, 'times'],
  },
  sounds: {
    'from the play block to the first sample': [20, 'ms'],
    'a frame that starts 50 sounds': [4, 'ms'],
  },
  stage: {
    'script of a frame with 300 moving actors': [0.9, 'ms'],
    'the same against 300 bare sprites': [2, 'times'],
    'the same at density 2 against density 1': [1.2, 'times'],
    'drawn by software: a small view against a full one': [0.7, 'times'],
    '1,200 monitors beyond the edge against 600': [2.5, 'times'],
    'stop and rebuild': [10, 'ms'],
    'heap growth': [1, 'MB'],
    'a growing list of 100,000 over one of 100': [0.5, 'ms'],
  },
  start: {
    'first image': [200, 'ms'],
    usable: [1500, 'ms'],
    'loaded before that': [2800, 'kB'],
  },
  together: {
    'an edit shows at a co-editor': [12, 'ms'],
    'a presence change, 10 people, 200 actors': [3.2, 'ms'],
    // 500 operations a second.
    'a synced operation, 40,000 blocks': [2, 'ms'],
    'random runs that lost an edit': [0, ''],
  },
  toolbox: {
    'three extensions switched on at once': [1, 'refreshes'],
    'all blocks given to the engine': [3, 'ms'],
    'slowest category opened': [60, 'ms'],
  },
  vorn: {
    'first start, a script': [0.1, 'ms'],
    'second start against the first': [0.2, 'times'],
    'blocks against the same cells': [2.5, 'times'],
    'blocks against local variables': [10, 'times'],
    'lists: blocks against by hand': [4, 'times'],
    '200,000 against 100,000': [2.5, 'times'],
    '1,000 sprites': [0.05, 'ms'],
    '2,000 sprites against 1,000': [2.5, 'times'],
    'calls: blocks against by hand': [25, 'times'],
    '0.1 against 1': [10, 'times'],
  },
  workspace: {
    'scripts of 999 blocks': [300, 'ms'],
    'scripts of 5,000 blocks': [1300, 'ms'],
  },
} satisfies Record<string, Record<string, [most: number, unit: string]>>;
