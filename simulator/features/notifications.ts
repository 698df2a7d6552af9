/*
 * Lets pushes reach the phone and changes how its push client is set up. The cloud's orders go
 * through `pushEvent` for the router, while `pushArrives` hands its payload straight to the phone.
 */
import { pushEvent } from "../cloud/pushes";
import { type Push, pushClientOf, receivePush, tapPush } from "../phone/plugins/push";
import type { World } from "../world";

export const notificationOrders = {
  cloudAsksForRestart: ({ router }: World) => pushEvent(router, "VREX_REBOOT"),
  cloudHasNews: ({ router }: World) => pushEvent(router, "VANTREL_PRECURSOR"),
  cloudSendsPage: ({ router }: World, { url }: { url: string }) => pushEvent(router, "WEB", { url }),
  /** Any payload, as it is given: no registration or subscription is looked at. */
  pushArrives: ({ phone }: World, push: Push) => receivePush(phone, push),
  notificationIsTapped: ({ phone }: World, { button }: { button?: string } = {}) => tapPush(phone, button),
  phoneAllowsNotifications({ phone }: World, { allows }: { allows: boolean }) {
    pushClientOf(phone).isPermitted = allows;
  },
  phoneHasAppStore({ phone }: World, { has }: { has: boolean }) {
    pushClientOf(phone).hasAppStore = has;
  },
  pushTokenChanges({ phone }: World) {
    const client = pushClientOf(phone);
    // A token that ends in 9 then ends in 10; one without digits at its end stays the same.
    client.token = client.token.replace(/\d+$/, (count) => String(Number(count) + 1));
    // The new token is stored before it is announced, and is kept even when nobody listens.
    client.emit?.({ name: "registration", data: { registrationId: client.token } });
  },
};
