/**
 * The most that each figure may be, by benchmark. It is twice what a quiet machine takes, so that a figure that has
 * doubled shows; where people notice only so much, or the figure compares two things, it is that.
 */
export const bars = {
  ai: {
    '100 actors decide': [2, 'ms'],
    'key press in 5,000 rows': [50, 'ms'],
    'the same until the next frame': [50, 'ms'],
    'training cycle on iris, with its charts': [50, 'ms'],
  },
  appearance: {
    'another theme': [50, 'ms'],
    'another language': [1000, 'ms'],
  },
  cloud: {
    'the save, in bare uploads': [2, 'times'],
    'longest stall (0: none reached 50 ms)': [50, 'ms'],
    '1,000 more changes in a frame': [2, 'ms'],
    // One more than ten may fall on the edge of the time that is counted.
    'their messages': [11, 'a second'],
    'increments lost or doubled': [0, ''],
  },
  document: {
    'an edit': [16, 'ms'],
  },
  files: {
    'bring 10,000 blocks of version 11 up to date': [1000, 'ms'],
    'find unsaved changes, 300 images': [100, 'ms'],
    'open 300 images': [5000, 'ms'],
  },
  hardware: {
    get_analog_port_value: [50, 'µs'],
    is_button_pressed: [50, 'µs'],
  },
  leaks: {
    'heap growth': [30, 'MB'],
    'workers left behind': [0, ''],
    'sockets left behind': [0, ''],
    'tracks left behind': [0, ''],
  },
  materials: {
    'first tiles, at the first opening': [300, 'ms'],
    'longest stall while all tiles pass': [50, 'ms'],
  },
  midi: {
    'a frame of dragging among 2,000 notes': [8, 'ms'],
    'backing track from notes after 3 minutes': [20, 'ms'],
    'play line from notes after 3 minutes': [20, 'ms'],
    'all instruments and tracks, decoded': [150, 'MB'],
  },
  painter: {
    'brush step beside 500 strokes': [8, 'ms'],
    '500 strokes and their undo history': [100, 'MB'],
    'undo beside 500 strokes': [100, 'ms'],
    'step 2000 against step 100': [1.5, 'times'],
    'lifting the pen': [200, 'ms'],
    'wand click on 2048 × 2048': [300, 'ms'],
    'opening an actor with 50 styles': [1000, 'ms'],
  },
  physics: {
    'frame with 100 rigid bodies': [4, 'ms'],
    "the same against the engine's step alone": [1.5, 'times'],
    'frame with 4 soft bodies': [8, 'ms'],
    'heap growth': [20, 'MB'],
  },
  plyk: {
    'load and draw 1,000 records': [200, 'ms'],
    'load and draw 3,000 records': [600, 'ms'],
    '3,000 records against 1,000': [3.3, 'times'],
    '200 undrawn blocks': [4, 'ms'],
    '95 % of frames, 5,000 blocks': [33.4, 'ms'],
    '5,000 blocks against 100': [1.5, 'times'],
    'work of the page in a frame': [8, 'ms'],
  },
  run: {
    'first start of 50 actors with 2,000 blocks': [500, 'ms'],
    'each start after it': [500, 'ms'],
    'frame with 300 moving clones': [4, 'ms'],
    'frame with 300 clones that look for a touch': [12, 'ms'],
  },
  search: {
    'first search in 20,000 blocks': [2000, 'ms'],
    'its longest stall': [50, 'ms'],
    'next search': [200, 'ms'],
    'first search in the toolbox': [300, 'ms'],
    'longest stall of that': [100, 'ms'],
    'code of 1,000 blocks after an edit': [100, 'ms'],
  },
  sounds: {
    'from the play block to the first sample': [30, 'ms'],
    'a frame that starts 50 sounds': [4, 'ms'],
  },
  stage: {
    'script of a frame with 300 moving actors': [4, 'ms'],
    'the same against 300 bare sprites': [2, 'times'],
    'the same at density 2 against density 1': [1.2, 'times'],
    'stop and rebuild': [300, 'ms'],
    'heap growth': [20, 'MB'],
    'a growing list of 100,000 over one of 100': [0.5, 'ms'],
  },
  start: {
    'first image': [300, 'ms'],
    usable: [1500, 'ms'],
    'loaded before that': [3000, 'kB'],
  },
  together: {
    'an edit shows at a co-editor': [50, 'ms'],
    'a presence change, 10 people, 200 actors': [10, 'ms'],
    // 500 operations a second.
    'a synced operation, 40,000 blocks': [2, 'ms'],
    'random runs that lost an edit': [0, ''],
  },
  toolbox: {
    'three extensions switched on at once': [1, 'refreshes'],
    'all blocks given to the engine': [50, 'ms'],
    'slowest category opened': [100, 'ms'],
  },
  vorn: {
    'first start, a script': [0.15, 'ms'],
    'second start against the first': [0.2, 'times'],
    'blocks against the same cells': [2.5, 'times'],
    'blocks against local variables': [10, 'times'],
    'lists: blocks against by hand': [4, 'times'],
    '200,000 against 100,000': [2.5, 'times'],
    '1,000 sprites': [0.3, 'ms'],
    '2,000 sprites against 1,000': [2.5, 'times'],
    'calls: blocks against by hand': [25, 'times'],
    '0.1 against 1': [10, 'times'],
  },
  workspace: {
    'scripts of 999 blocks': [300, 'ms'],
    'scripts of 5,000 blocks': [1500, 'ms'],
  },
} satisfies Record<string, Record<string, [most: number, unit: string]>>;
