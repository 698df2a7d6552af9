import type { Phone } from "../phone";
import type { Plugin } from "../plugin";

/** How the phone is connected. The web view gets an event when it goes offline, and when it is back. */
export function networkInformation(phone: Phone): Plugin {
  const type = () => {
    const isOnWifi = phone.network && !(phone.routing === "one" && phone.usesMobileData);
    return isOnWifi ? "wifi" : phone.mobileData ? "4g" : "none";
  };
  let last = "";
  phone.events.on("network", () => {
    const before = last;
    last = type();
    if (before !== last && (last === "none" || before === "none")) {
      phone.events.emit("event", last === "none" ? "offline" : "online", {});
    }
  });
  return { getInfo: type };
}
