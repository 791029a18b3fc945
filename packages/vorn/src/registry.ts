import type {
  ActionTypeRegistration,
  DomainFunction,
  DomainFunctionRegistration,
  Registration,
  Responder,
} from './registration.ts';

/** Hats that the runtime itself knows how to start. */
const OWN_HATS = new Set(['start_on_click', 'start_as_a_mirror', 'when', 'self_listen']);

/** What the editor taught the runtime: functions of blocks, hats that answer actions, and action types. */
export class Registry {
  private readonly functions = new Map<string, DomainFunctionRegistration>();
  private readonly responders = new Map<string, Responder>();
  private readonly action_types = new Map<string, ActionTypeRegistration>();
  private entity_specific_actions = new Set<string>();

  /** A later registration of the same block type replaces the earlier one. A type may have a function and a responder. */
  register(registration: Registration) {
    if ('respond' in registration) {
      this.responders.set(registration.id, registration.respond);
      const specific = [...this.responders.values()].filter((responder) => responder.entity_specific);
      this.entity_specific_actions = new Set(specific.map((responder) => responder.to_action.id));
    } else {
      this.functions.set(registration.id, registration);
    }
  }

  register_action_type(registration: ActionTypeRegistration) {
    this.action_types.set(registration.id, registration);
  }

  /** What is wrong with the registrations, in words. */
  misconfigurations(): string[] {
    return [...this.responders]
      .filter(([, { to_action }]) => !this.action_types.has(to_action.id))
      .map(([type, { to_action }]) => `"${type}" waits for the action "${to_action.id}", which has no type`);
  }

  find_function(type: string): DomainFunction | undefined {
    return this.functions.get(type)?.domain_function;
  }

  find_responder(type: string): Responder | undefined {
    return this.responders.get(type);
  }

  find_action_type(id: string): ActionTypeRegistration | undefined {
    return this.action_types.get(id);
  }

  is_hat(type: string): boolean {
    return OWN_HATS.has(type) || this.responders.has(type) || this.is_condition(type);
  }

  /** Whether the block type starts scripts by a function that is asked in every frame. */
  is_condition(type: string): boolean {
    return this.functions.get(type)?.metadata?.restart_when_finished === true;
  }

  /** Whether each entity has its own state of the action. */
  is_entity_specific(action_id: string): boolean {
    return this.entity_specific_actions.has(action_id);
  }
}
