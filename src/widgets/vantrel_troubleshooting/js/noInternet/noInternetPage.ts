import { TroubleshootingPage } from "../troubleshootingPage";

/** No step of this wizard stays in the history, so each leads back to the screen on which the wizard began. */
export abstract class NoInternetPage<
  Event extends string = never,
  Options extends object = object,
> extends TroubleshootingPage<Event, Options> {
  override eraseFromHistory = true;
  override holdsPolling = true;
  protected readonly leave = () => this.backButtonCallback();
}
