import { routerName } from "../../../extensions/ui/menu/routerName";
import { controls, MachinePage } from "../../../shared/machinePage";
import type { IceMachineContext, IceMachineEvent } from "../../../shared/machines/iceMachine/context";

export const { action, actions, choice } = controls<IceMachineEvent>();

/** A screen of the internet-connection machine. */
export abstract class ConnectivityPage extends MachinePage<IceMachineContext, IceMachineEvent> {
  get routerName(): string {
    const { device, credentials, otherNetwork } = this.context;
    const own = otherNetwork ? undefined : routerName();
    return own || device.routerName || (!otherNetwork && credentials.routerFriendlyName) || "";
  }

  /** The value of a control is the view path that opens after the log-out. */
  override send(event: IceMachineEvent, path?: string): void {
    if (path) this.context.restartPath = path;
    super.send(event);
  }
}
