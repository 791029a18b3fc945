import { get_vorn } from '../vorn_instance.ts';

/** An error that the user reads at the block that threw it: the message "domain_function_error/" and the id. */
export const domain_error = (id: string, messages?: Record<string, string | number>) =>
  get_vorn().create_domain_function_error({ namespace: '', id, ...(messages && { messages }) });
