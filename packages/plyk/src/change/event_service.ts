import { BlockEventType } from '../interfaces.ts';
import type { UndoStep, Workspace } from '../model/workspace.ts';
import { type BaseEvent, ChangeEvent } from './events.ts';

/** Switches and delivery of events, shared by all workspaces of the page (`Plyk.events`). */
class EventService {
  readonly BlockEventType = BlockEventType;
  /** Living workspaces by id. */
  readonly workspaces = new Map<string, Workspace>();
  /** The step that an undo or redo takes, while it reports what it changed. */
  undoing: UndoStep | undefined;
  private disabled = 0;
  private listeners_disabled = 0;
  private group: string | undefined;
  private groups_made = 0;

  /** Until the matching `enable`, changes reach neither listeners nor undo nor the document. Calls nest. */
  disable() {
    this.disabled += 1;
  }

  enable() {
    this.disabled = Math.max(0, this.disabled - 1);
  }

  /** Does something that nobody is to hear of. */
  without(change: () => void) {
    this.disable();
    try {
      change();
    } finally {
      this.enable();
    }
  }

  is_enabled() {
    return this.disabled === 0;
  }

  /** Mutes only the listeners: changes are still recorded. */
  disable_listener() {
    this.listeners_disabled += 1;
  }

  enable_listener() {
    this.listeners_disabled = Math.max(0, this.listeners_disabled - 1);
  }

  is_undoing() {
    return this.undoing !== undefined;
  }

  /** Changes made between `set_group(true)` and `set_group(false)` are one undo step. An id joins a group again. */
  set_group(group: string | boolean) {
    if (group === true) {
      this.groups_made += 1;
      this.group = `group${this.groups_made}`;
    } else {
      this.group = group || undefined;
    }
  }

  get_group() {
    return this.group;
  }

  /** What is changed here is one undo step with whatever else is changed in the same group. */
  in_group(group: string, change: () => void) {
    const before = this.group;
    this.group = group;
    try {
      change();
    } finally {
      this.group = before;
    }
  }

  /** Delivers at once. A change event only says that its block changed: its own event follows from the difference. */
  fire(event: BaseEvent) {
    const workspace = this.workspaces.get(event.workspace_id);
    if (!workspace || !this.is_enabled()) return;
    if (event instanceof ChangeEvent) {
      workspace.get_block_by_id(event.block_id ?? '')?.touch();
    } else {
      workspace.deliver(event);
    }
  }

  /** Used by workspaces to reach their listeners. */
  are_listeners_enabled() {
    return this.listeners_disabled === 0;
  }

  /** Listens on a page element; the result ends it. */
  bind_event_with_checks<K extends keyof GlobalEventHandlersEventMap>(
    element: EventTarget,
    name: K,
    receiver: unknown,
    listener: (event: GlobalEventHandlersEventMap[K]) => void,
  ): () => void {
    const bound = (event: Event) => listener.call(receiver, event as GlobalEventHandlersEventMap[K]);
    element.addEventListener(name, bound);
    return () => element.removeEventListener(name, bound);
  }
}

export const events = new EventService();
