/*
 * Wraps a Socket.IO connection so that callers can await an answer to each request. send queues
 * the requests, ask emits one and waits for its "_ack" event, and send then checks the code and
 * unpacks the data. Reports that the service relays unasked bypass the queue and go straight to
 * on_report.
 */
import { io, type Socket } from 'socket.io-client';
import { create_task_queue } from '#app/utils/task_queue.ts';

/** The service answers each with the event of the same name and "_ack". */
export const LvmiServiceEvent = {
  Join: 'join',
  DeviceInfoList: 'list_device_info',
  SceneList: 'list_scene_by_position',
  SceneRun: 'write_scene_run',
  LinkageList: 'list_linkage_by_position',
  LinkageEnable: 'write_linkage_enable',
  Write: 'write_resource_device',
  Read: 'list_resource_value',
} as const;
export type LvmiServiceEvent = (typeof LvmiServiceEvent)[keyof typeof LvmiServiceEvent];

export type ResourceReport = { subjectId: string; resourceId: string; value: unknown; time: unknown };

type Request = { session_id?: string; [field: string]: unknown };
type Answer = { code?: number; data?: unknown; session_id?: string } | null;

const ANSWER_LIMIT = 10_000;

/**
 * Payloads may come as JSON text or as ready objects. Malformed text throws, which rejects a send
 * but makes read_reports return nothing.
 */
const parsed = (data: unknown) => (typeof data === 'string' ? JSON.parse(data) : data);

/**
 * The relayed data contains lvmi_message, which is JSON text again. Without that message, or with
 * another msgType, there are no reports.
 */
function read_reports(relayed: { data?: unknown }): ResourceReport[] {
  try {
    const { msgType, data } = parsed(parsed(relayed.data).lvmi_message ?? '{}');
    return msgType === 'resource_report' ? data.filter(Boolean) : [];
  } catch {
    return [];
  }
}

/** One socket to the smart-home service. It reconnects by itself. */
export class ServiceLink {
  readonly socket: Socket;
  private readonly in_turn = create_task_queue();

  constructor(url: string, access_token: string, on_report: (report: ResourceReport) => void) {
    // Socket.IO would otherwise reuse a connection to the same address; forceNew gives each link
    // its own, with its own token.
    this.socket = io(url, {
      path: '/interact',
      query: { stag: '1', access_token },
      transports: ['websocket'],
      forceNew: true,
    });
    this.socket.on('resource_device_relay', (relayed) => read_reports(relayed).forEach(on_report));
  }

  /** One request at a time, since answers are told apart by their event only. Gives the answer's data. */
  send<Data>(event: LvmiServiceEvent, request: Request = {}): Promise<Data | undefined> {
    return this.in_turn(async () => {
      const answer = await this.ask(event, request);
      if (answer?.code !== 1) throw new Error(`The smart-home service refused "${event}".`, { cause: answer });
      return parsed(answer.data);
    });
  }

  private ask(event: string, request: Request) {
    const { socket } = this;
    return new Promise<Answer>((resolve, reject) => {
      // Removes both listeners however the wait ends, so that none is left to catch the answer to
      // a later request of the same event.
      const stop_waiting = () => {
        clearTimeout(timer);
        socket.off(`${event}_ack`, on_answer).off('disconnect', fail);
      };
      const fail = () => {
        stop_waiting();
        reject(new Error(`The smart-home service did not answer "${event}".`));
      };
      const on_answer = (answer: Answer) => {
        // The late answer to a request that was given up.
        if (answer?.session_id && answer.session_id !== request.session_id) return;
        stop_waiting();
        resolve(answer);
      };
      // Must come before the check below: fail clears this timer, and reading the constant before
      // it is set would throw.
      const timer = setTimeout(fail, ANSWER_LIMIT);
      // Socket.IO holds back what is emitted while offline and sends it after reconnecting.
      // Failing at once keeps a given-up request from being carried out later.
      if (socket.connected) socket.on(`${event}_ack`, on_answer).on('disconnect', fail).emit(event, request);
      else fail();
    });
  }
}
