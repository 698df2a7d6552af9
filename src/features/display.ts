import { displayCutout } from "../plugins/display-cutout";
import { statusBar, statusBarManager } from "../plugins/status-bar";
import type { DeviceRecord } from "../runtime/device";
import { local, session } from "../runtime/store";

/** The first Android whose status bar can lie over the app. */
const firstWithFullscreen = 4.4;

/** Fits the app to the phone's display. Nothing waits for it: what the last start found holds until then. */
export function fitDisplay({ os, version }: DeviceRecord): void {
  keepCutoutFree();
  if (os === "ios") {
    void statusBar.hide();
    void statusBar.styleLightContent();
  } else if (os === "android" && Number.parseFloat(version) >= firstWithFullscreen) {
    void statusBar.hide();
    void statusBarManager.setColor("#666");
    void (Number.parseFloat(version) < 5
      ? statusBarManager.setTranslucent()
      : statusBarManager.setTransparent());
  }
  void findCutout();
}

async function findCutout(): Promise<void> {
  if (!(await displayCutout.hasCutout())) return;
  local.set("hasCutout", "true");
  const { top } = await displayCutout.getCutoutInfo();
  // After a restart within the app the shell may report another inset than at its own start.
  local.set("cutout_top", session.get("beforeRestartCutoutInfo") ?? top);
  keepCutoutFree();
}

function keepCutoutFree(): void {
  const top = Number(local.get("cutout_top"));
  if (local.get("hasCutout") === "true" && top > 0) {
    document.documentElement.style.setProperty("--cutout", `${top / 10}rem`);
  }
}
