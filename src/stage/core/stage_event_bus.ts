import { EventEmitter } from 'eventemitter3';
import { ErrorMsg } from './result.ts';
import type { StageEventMap, StageEventName } from './stage_events.ts';

/** The one bus over which every part of the stage tells what happened. */
export class StageEventBus {
  readonly event_emitter = new EventEmitter();
  private disabled = 0;

  add_listener<Name extends StageEventName>(name: Name, listener: (payload: StageEventMap[Name]) => void) {
    this.event_emitter.on(name, listener);
  }

  remove_listener<Name extends StageEventName>(name: Name, listener: (payload: StageEventMap[Name]) => void) {
    this.event_emitter.off(name, listener);
  }

  /** Tells the listeners at once; while the bus is disabled, nobody. */
  fire<Name extends StageEventName>(name: Name, payload: StageEventMap[Name]) {
    if (this.is_enabled()) this.emit(name, payload);
  }

  /** Tells the listeners even while the bus is disabled. */
  emit<Name extends StageEventName>(name: Name, payload: StageEventMap[Name]) {
    this.event_emitter.emit(name, payload);
  }

  /** Ends the drag of that actor or widget, or every drag. */
  emit_break_event(target_id?: string) {
    this.emit('break', target_id);
  }

  disable() {
    this.disabled++;
  }

  /** Undoes one `disable`. */
  enable() {
    if (this.is_enabled()) return new ErrorMsg('Do not use enable more than once');
    this.disabled--;
    return undefined;
  }

  is_enabled() {
    return this.disabled === 0;
  }
}
