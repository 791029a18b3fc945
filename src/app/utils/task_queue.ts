export type TaskQueue = <T>(task: () => T | Promise<T>) => Promise<T>;

/** Gives a function that runs tasks one after another. One that fails does not keep the next from running. */
export function create_task_queue(): TaskQueue {
  let last: Promise<unknown> = Promise.resolve();
  return (task) => {
    const result = last.then(task);
    last = result.catch(() => {});
    return result;
  };
}
