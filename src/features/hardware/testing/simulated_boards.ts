/** Boards for tests: each keeps what it has heard, and answers as its firmware does. */

export type SimulatedBoard = {
  /** Lines, or messages as hexadecimal bytes. */
  heard: string[];
  /** The port has been opened; `say` sends to the computer. */
  start(say: (bytes: Uint8Array) => void): void;
  hear(data: string | Uint8Array): void;
};

const to_hex = (bytes: Uint8Array) =>
  [...bytes].map((byte) => byte.toString(16).padStart(2, '0').toUpperCase()).join(' ');

export function simulated_arduino(major = 10) {
  let send = (_bytes: Uint8Array) => {};
  const board = {
    major,
    heard: [] as string[],
    /** Reported when asked for: by analog channel, and by digital port. */
    analog: [0, 0, 0, 0, 0, 0],
    digital: [0, 0],
    say: (...bytes: number[]) => send(Uint8Array.from(bytes)),
    say_string: (text: string) => board.say(0xf0, 0x71, ...[...text].flatMap((one) => [one.charCodeAt(0), 0]), 0xf7),
    start(say: typeof send) {
      send = say;
      board.say(0xf9, 2, 5, 0xf0, 0x79, board.major, 0, 0xf7);
    },
    hear(data: Uint8Array) {
      board.heard.push(to_hex(data));
      const [command = 0] = data;
      const report = (kind: number, value = 0) => board.say(kind | (command & 0x0f), value & 0x7f, value >> 7);
      if (command >> 4 === 0xc) report(0xe0, board.analog[command & 0x0f]);
      if (command >> 4 === 0xd) report(0x90, board.digital[command & 0x0f]);
    },
  };
  return board satisfies SimulatedBoard;
}

/** `answer` gives the reply to a line; nothing for silence. */
export function simulated_line_board(answer: (line: string) => string | undefined) {
  let send = (_bytes: Uint8Array) => {};
  const board = {
    heard: [] as string[],
    say: (line: string) => send(new TextEncoder().encode(`${line}\r\n`)),
    start(say: typeof send) {
      send = say;
    },
    hear(data: string) {
      for (const line of data.split(/\r?\n/).filter(Boolean)) {
        board.heard.push(line);
        const reply = answer(line);
        if (reply !== undefined) board.say(reply);
      }
    },
  };
  return board satisfies SimulatedBoard;
}

/** By M-code: the values of its reply, or null for none at all. */
type Answers = Record<string, string | null>;

export const simulated_elf = (answers: Answers = {}) =>
  simulated_line_board((line) => {
    const [code = ''] = line.split(' ');
    const values = ({ M5: '2.7', ...answers } as Answers)[code];
    return values === null ? undefined : `${line} ${values ?? 'OK'}`;
  });

export const simulated_microbit = (answers: Answers = {}) =>
  simulated_line_board((line) => {
    const [id, code = ''] = line.split(' ');
    const values = ({ M01: '1.1.0', ...answers } as Answers)[code];
    return values === null ? undefined : `#${id} ${code} ${values ?? ''}`;
  });
