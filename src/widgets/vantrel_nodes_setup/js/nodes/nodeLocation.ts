import { html } from "lit-html";
import { deviceManager } from "../../../../corvex-lib/device-manager";
import { choice } from "../../../../partials/choice";
import { t, text } from "../../../../runtime/text/translate";
import type { LocationEvent } from "../../../../shared/machines/setupLocationMachine/parts";
import type { Step } from "../../../../shared/stepLayout";
import { productVars } from "../product";
import { SetupPage } from "../setupPage";

const rooms = [
  text("Living Room"),
  text("Family Room"),
  text("Dining Room"),
  text("Master Bedroom"),
  text("Guest Bedroom"),
  text("Kitchen"),
  text("Office"),
  text("Garage"),
];

/** "Kitchen", or "Kitchen 2" when a node has that name already */
function freeName(room: string, taken: readonly string[]): string {
  let name = room;
  for (let number = 2; taken.includes(name); number++) name = `${room} ${number}`;
  return name;
}

/** Suggests names for the node that has just joined. */
export class NodeLocation extends SetupPage<LocationEvent> {
  #names: string[] = [];
  #chosen: string | undefined;
  /** The node that the choice is for */
  #node: string | undefined;

  override beforeRender(): void {
    const { hasRetried, device, managedDevice } = this.context;
    // The first try may have stored the name without saying so.
    const others = deviceManager.nodes
      .getAll()
      .filter((node) => !hasRetried || node.deviceID !== managedDevice?.deviceID);
    const taken = others.map(({ deviceName }) => deviceName);
    this.#names = rooms.map((room) => freeName(t(room), taken));
    // The choice outlives a look at "Name it something else".
    const tried = hasRetried ? device.deviceLocation : undefined;
    const chosen = device.macAddress === this.#node ? this.#chosen : tried;
    this.#node = device.macAddress;
    this.#chosen = this.#names.find((name) => name === chosen);
  }

  /** A dialog tells of the failure, and the button must not spin behind it. */
  override listen(): void {
    this.listenTo(this.options.machine.event, "error", () => {
      this.isBusy = false;
      this.update();
    });
  }

  step(): Step<LocationEvent> {
    const { txtHeader } = productVars("SET_106");
    const room = (title: string) =>
      choice({ title, isSelected: title === this.#chosen, select: () => this.#choose(title) });
    return {
      title: txtHeader,
      lines: [t("This will help you tell your nodes apart when accessing settings.")],
      body: html`
        <div class="card rooms">
          <div role="radiogroup" aria-label=${txtHeader ?? ""}>${this.#names.map(room)}</div>
          <button class="row" data-event="CUSTOM">${t("Name it something else")}</button>
        </div>
      `,
      main: this.#chosen !== undefined && ["SAVE", t("Next"), { waits: true }],
    };
  }

  #choose(name: string): void {
    this.#chosen = name;
    this.updateNow();
    // On a small phone the button that comes with the choice would cover it.
    this.$("[aria-checked=true]")?.scrollIntoView?.({ block: "nearest" });
  }

  override send(event: LocationEvent): void {
    if (event === "SAVE") this.context.device.deviceLocation = this.#chosen;
    super.send(event);
  }
}
