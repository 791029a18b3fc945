/** What the page and a search worker say to each other. The worker keeps the data that it was sent last. */
type SearchRequest<Data> = { type: 'send_data'; data: Data } | { type: 'search'; keyword: string };
type SearchAnswer<Hit> = { type: 'search_done'; result: Hit[] };

/** The worker's side. */
export function answer_searches<Data, Hit>(match: (data: Data, keyword: string) => Hit[]) {
  let data: Data | undefined;
  self.addEventListener('message', ({ data: request }: MessageEvent<SearchRequest<Data>>) => {
    if (request.type === 'send_data') data = request.data;
    else self.postMessage({ type: 'search_done', result: data ? match(data, request.keyword) : [] });
  });
}

/** The page's side. The worker starts with the first search, and again after `terminate` or a failure. */
export class SearchWorkerClient<Data, Hit> {
  private readonly start: () => Worker;
  private worker: Worker | undefined;
  private sent: Data | undefined;
  /** Answers come in the order of the questions. */
  private waiting: { resolve(hits: Hit[]): void; reject(error: Error): void }[] = [];

  constructor(start: () => Worker) {
    this.start = start;
  }

  /** `data` travels only when it is another object than the last time. */
  search(data: Data, keyword: string) {
    this.worker ??= this.listen_to(this.start());
    const requests: SearchRequest<Data>[] = data === this.sent ? [] : [{ type: 'send_data', data }];
    this.sent = data;
    for (const request of [...requests, { type: 'search', keyword }]) this.worker.postMessage(request);
    return new Promise<Hit[]>((resolve, reject) => this.waiting.push({ resolve, reject }));
  }

  /** Open searches find nothing. */
  terminate() {
    this.worker?.terminate();
    this.worker = undefined;
    this.sent = undefined;
    for (const { resolve } of this.waiting.splice(0)) resolve([]);
  }

  private listen_to(worker: Worker) {
    worker.onmessage = ({ data }: MessageEvent<SearchAnswer<Hit>>) => this.waiting.shift()?.resolve(data.result);
    worker.onerror = () => {
      for (const { reject } of this.waiting.splice(0)) reject(new Error('The search worker has failed.'));
      this.terminate();
    };
    return worker;
  }
}
