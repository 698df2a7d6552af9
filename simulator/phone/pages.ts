import { randomUUID } from "node:crypto";
import type { Phone } from "./phone";
import { type Calls, type PageSetup, type PhoneMessage, type PluginCall, paths, type Traffic } from "./wire";
import { controlsOf, wizardOf } from "./wizardWindow";

type Send = (message: PhoneMessage) => void;

/** The app's open pages, each with its calls under way. */
export class Pages {
  readonly #phone: Phone;
  readonly #pages = new Map<string, Page>();

  constructor(phone: Phone) {
    this.#phone = phone;
  }

  /** What the in-page script of a page that loads now is started with. */
  setup(): PageSetup {
    const { device, appVersion, services, hasHost } = this.#phone;
    return { page: randomUUID(), device, appVersion, services, hasHost, paths };
  }

  exec({ page, calls }: Calls): void {
    this.#page(page).take(calls);
  }

  /** The page's event stream is open. Gives what to do when it closes. */
  connect(page: string, send: Send): () => void {
    this.#page(page).connect(send);
    return () => {
      this.#pages.get(page)?.close();
      this.#pages.delete(page);
    };
  }

  /** Whether the phone has taken all calls of this page, and the page has received all that the phone sent. */
  hasDelivered(traffic: Traffic): boolean {
    return this.#pages.get(traffic.page)?.hasDelivered(traffic) ?? false;
  }

  /** Calls can arrive before the stream is open. */
  #page(id: string): Page {
    let page = this.#pages.get(id);
    if (!page) {
      page = new Page(this.#phone);
      this.#pages.set(id, page);
    }
    return page;
  }
}

class Page {
  readonly #phone: Phone;
  /** Kept until the stream is open. */
  #waiting: PhoneMessage[] = [];
  #send: Send | undefined;
  #stops: (() => void)[] = [];
  /** Calls that overtook an earlier one, by id */
  readonly #early = new Map<number, PluginCall>();
  #next = 1;
  #sent = 0;

  constructor(phone: Phone) {
    this.#phone = phone;
  }

  connect(send: Send): void {
    this.#send = send;
    for (const message of this.#waiting.splice(0)) send(message);
    const { events } = this.#phone;
    this.#stops.push(
      events.on("event", (event, fields) => this.#tell({ event, fields, from: "shell" })),
      events.on("hostEvent", (event, fields) => this.#tell({ event, fields, from: "host" })),
      events.on("keyboard", (keyboard) => this.#tell({ keyboard })),
      events.on("browser", (browser) => this.#tell({ browser, ...(browser && controlsOf(this.#phone)) })),
      events.on("closed", () => this.#tell({ closed: true })),
    );
  }

  close(): void {
    for (const stop of this.#stops.splice(0)) stop();
    this.#send = undefined;
  }

  take(calls: readonly PluginCall[]): void {
    for (const call of calls) this.#early.set(call.id, call);
    for (let call = this.#early.get(this.#next); call; call = this.#early.get(this.#next)) {
      this.#early.delete(this.#next++);
      this.#run(call);
    }
  }

  hasDelivered({ calls, messages }: Traffic): boolean {
    return calls === this.#next - 1 && messages === this.#sent;
  }

  #run({ id: call, service, action, args }: PluginCall): void {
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
      this.#stops.push(phone.follow(service, action, args, tell));
    } else {
      phone.exec(service, action, args).then(
        (answer) => this.#tell({ call, answer }),
        (error) => this.#tell({ call, error: error instanceof Error ? error.message : error }),
      );
    }
  }

  #tell(message: PhoneMessage): void {
    this.#sent++;
    if (this.#send) this.#send(message);
    else this.#waiting.push(message);
  }
}
