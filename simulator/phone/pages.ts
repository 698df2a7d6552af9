/*
 * Each connected page gets a two-way channel to the phone: plugin calls come in through `take`,
 * and answers and phone events leave through the page's own `send`. Both directions are counted,
 * so that a caller can compare them with the page's own counts and learn whether anything is still
 * in transit. Event listeners and running subscriptions share one list of stop functions, which
 * closing the page empties.
 */
import { randomUUID } from "node:crypto";
import type { Phone } from "./phone";
import { type PageSetup, type PhoneMessage, type PluginCall, paths, type Traffic } from "./wire";
import { controlsOf, wizardOf } from "./wizardWindow";

type Send = (message: PhoneMessage) => void;

/** The app's open pages, each with its calls under way. */
export class Pages {
  readonly #phone: Phone;
  /**
   * Keyed by the id given to `open`, which has to be the one that `Traffic` names as its page.
   */
  readonly #pages = new Map<string, Page>();

  constructor(phone: Phone) {
    this.#phone = phone;
  }

  /** What the in-page script of a page that loads now is started with. */
  setup(): PageSetup {
    // Read from the phone at each call, so a changed device or a plugin taken away shows in the
    // next page's setup.
    const { device, appVersion, services, hasHost } = this.#phone;
    return { page: randomUUID(), device, appVersion, services, hasHost, paths };
  }

  /** A page has connected. Gives what takes its calls, and what to do when it closes. */
  open(id: string, send: Send): { take(call: PluginCall): void; close(): void } {
    const page = new Page(this.#phone, send);
    this.#pages.set(id, page);
    return {
      take: (call) => page.take(call),
      close: () => {
        page.close();
        this.#pages.delete(id);
      },
    };
  }

  /** Whether the phone has taken all calls of this page, and the page has received all that the phone sent. */
  hasDelivered(traffic: Traffic): boolean {
    // An id that is not open, or was closed, counts as not delivered.
    return this.#pages.get(traffic.page)?.hasDelivered(traffic) ?? false;
  }
}

class Page {
  readonly #phone: Phone;
  readonly #send: Send;
  readonly #stops: (() => void)[];
  /**
   * Calls are counted on arrival, not when they are answered.
   */
  #taken = 0;
  #sent = 0;

  constructor(phone: Phone, send: Send) {
    this.#phone = phone;
    this.#send = send;
    const { events } = phone;
    // The keyboard is told only when it does not resize the window. Empty browser text means
    // closed, and then no controls are added.
    this.#stops = [
      events.on("event", (event, fields) => this.#tell({ event, fields, from: "shell" })),
      events.on("hostEvent", (event, fields) => this.#tell({ event, fields, from: "host" })),
      events.on("keyboard", (keyboard) => !phone.keyboardResizes && this.#tell({ keyboard })),
      events.on("browser", (browser) => this.#tell({ browser, ...(browser && controlsOf(phone)) })),
      events.on("closed", () => this.#tell({ closed: true })),
    ];
  }

  close(): void {
    // `splice` empties the list before the stops run, so a second close does nothing.
    for (const stop of this.#stops.splice(0)) stop();
  }

  hasDelivered({ calls, messages }: Traffic): boolean {
    // With 3 calls taken and 4 messages sent, a page reporting 3 and 3 still has one message on
    // its way.
    return calls === this.#taken && messages === this.#sent;
  }

  take({ id: call, service, action, args }: PluginCall): void {
    this.#taken++;
    const phone = this.#phone;
    if (service === "Bridge") phone.host.receive(action, args[0]);
    else if (service === "Page") {
      if (action === "focus") phone.focus(args[0] === true);
      else if (action === "back") phone.pressBack();
      else if (action === "ping") this.#tell({ call });
      else if (action === "useBrowser") wizardOf(phone).use(...(args as [string, Record<string, string>]));
      else phone.closeBrowser();
    } else if (phone.isSubscription(service, action)) {
      const tell = (answer: unknown) => this.#tell({ call, answer, more: true });
      // Kept with the event listeners, so closing the page also ends the subscription.
      this.#stops.push(phone.follow(service, action, args, tell));
    } else {
      // Subscriptions of a plugin with a fault land here too, because `isSubscription` denies
      // them; `exec` then rejects, or stays pending for a silent one.
      phone.exec(service, action, args).then(
        (answer) => this.#tell({ call, answer }),
        (error) => this.#tell({ call, error: error instanceof Error ? error.message : error }),
      );
    }
  }

  #tell(message: PhoneMessage): void {
    // Counted before sending, so the count already includes a message that is handed over at once.
    this.#sent++;
    this.#send(message);
  }
}
