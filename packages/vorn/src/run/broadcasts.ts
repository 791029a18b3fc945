import type { Thread } from './thread.ts';

/** A message whose sender waits for those who hear it. */
type AwaitedMessage = { sender: Thread; listeners: number };

export class Broadcasts {
  /** Messages of this frame, which the next frame's hats hear. */
  private sent: { message: string; sender: Thread }[] = [];
  private heard = new Map<string, AwaitedMessage[]>();

  clear() {
    this.sent = [];
    this.heard.clear();
  }

  hold_sender(sender: Thread, message: string) {
    sender.hold();
    this.sent.push({ message, sender });
  }

  begin_frame() {
    for (const { message, sender } of this.sent.splice(0)) {
      const awaited = this.heard.get(message) ?? [];
      this.heard.set(message, awaited);
      awaited.push({ sender, listeners: 0 });
    }
  }

  /** The senders of the message go on when this listener, too, has ended. */
  bind(listener: Thread, message: string) {
    for (const awaited of this.heard.get(message) ?? []) {
      awaited.listeners++;
      listener.when_ended(() => {
        if (--awaited.listeners === 0) awaited.sender.release();
      });
    }
  }

  /** All hats were asked. Whom nobody heard goes on at once. */
  end_hearing() {
    if (this.heard.size === 0) return;
    for (const { sender, listeners } of [...this.heard.values()].flat()) if (listeners === 0) sender.release();
    this.heard.clear();
  }
}
