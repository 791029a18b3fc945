/** After this time the next task starts, whatever a task still waits for: a lost image must not stop the editor. */
const LONGEST_WAIT = 30_000;

type DocTask = () => unknown;

let last_task: Promise<void> = Promise.resolve();

/**
 * Queues work on the stage, the workspace and the store that must follow a document change.
 * Tasks run one at a time, in order, after the code that queued them; a failing one stops no other.
 * A task may run after later changes, so it reads the document by id when it runs.
 */
export function queue_doc_task(task: DocTask) {
  last_task = last_task.then(() => run(task));
}

async function run(task: DocTask) {
  let timer: ReturnType<typeof setTimeout> | undefined;
  try {
    const result = task();
    if (!(result instanceof Promise)) return;
    const time_limit = new Promise((_, reject) => {
      timer = setTimeout(() => reject(new Error('The task takes too long; the next ones go on')), LONGEST_WAIT);
    });
    await Promise.race([result, time_limit]);
  } catch (error) {
    console.error('Work after a document change failed', error);
  } finally {
    clearTimeout(timer);
  }
}
