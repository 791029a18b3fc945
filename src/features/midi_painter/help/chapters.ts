/** What the help says, in its order. */

export const EXAMPLES = ['moon_dance', 'little_knight', 'tiptoe_cat', 'starlight', 'accompaniment_example'];

export type Topic = {
  /** The id of its heading's message, after "midi/docs/". A "title" begins a chapter. */
  heading: string;
  /** Paragraphs, each the numbers of its messages within the chapter; "*" marks what is stressed, "-" a list item. */
  text?: string[];
  /** A silent clip that loops. */
  clip?: string;
  example?: string;
};

export const EXAMPLES_HEADING = 'title/midi_example';

export const chapters: Topic[][] = [
  [
    { heading: 'title/what_is_midi', text: ['1 2*', '3 4* 5 6* 7', '8'] },
    { heading: 'subtitle/note', text: ['9 10* 11', '12 13* 14'], clip: 'help1-1' },
    { heading: 'subtitle/scale', text: ['15 16* 17', '18'], clip: 'help1-2' },
    { heading: 'subtitle/tone', text: ['19', '20 21* 22 23* 24'], clip: 'help1-3' },
    { heading: 'subtitle/bpm', text: ['25 26 27 28*', '29'], clip: 'help1-4' },
  ],
  [
    { heading: 'title/basic_operation' },
    { heading: 'subtitle/delete_note', text: ['1* 2', '3 4* 5'], clip: 'help2-1' },
    { heading: 'subtitle/modify_note', text: ['6 7* 8 9* 10'], clip: 'help2-2' },
    { heading: 'subtitle/other_function', text: ['11', '- 12 13*', '- 14 15*', '- 16 17*'], clip: 'help2-3' },
  ],
  [
    { heading: EXAMPLES_HEADING, text: ['1'] },
    ...EXAMPLES.map((example) => ({ heading: `subtitle/${example}`, example })),
  ],
];
