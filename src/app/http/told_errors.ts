const told = new WeakSet<object>();

/** The user has seen a notice of the error, so whoever catches it needs none of its own. */
export const mark_as_told = (error: unknown) => void told.add(error as object);

export const was_told = (error: unknown) => told.has(error as object);
