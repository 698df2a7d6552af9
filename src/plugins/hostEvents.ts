import { host } from "../runtime/device";

/**
 * From now on the iOS host's events arrive as document events that carry their fields themselves, not in
 * `detail`. Some fields are called like a member of every event (`type`), so they are laid over it.
 */
export function listenToHost(): void {
  host()?.bindListener((name, fields) => {
    const event = new Event(name);
    for (const [field, value] of Object.entries(fields)) Object.defineProperty(event, field, { value });
    document.dispatchEvent(event);
  });
}
