/*
 * Describes the form fields for port rules and for a website address, by attribute name; the port
 * fields share one helper.
 */
import { text } from "../../runtime/text/translate";
import type { FieldConfig } from "./field";

/**
 * Five digits hold the highest port, 65535. The limit is on length and not on value: 99999 fits as
 * well.
 */
const port = (label: string) => ({ label, maxlength: 5, kind: "number" }) as const;

/** `/firewall/Firewall` */
export const firewallFields: FieldConfig = {
  description: { label: text("Application name") },
  internalServerIPAddress: {
    label: text("Device IP address"),
    placeholder: "0.0.0.0",
    maxlength: 15,
    kind: "address",
  },
  externalPort: port(text("External port")),
  internalPort: port(text("Internal port")),
  firstExternalPort: port(text("Start port")),
  lastExternalPort: port(text("End port")),
  firstTriggerPort: port(text("Start port")),
  lastTriggerPort: port(text("End port")),
  firstForwardedPort: port(text("Start port")),
  lastForwardedPort: port(text("End port")),
  url: { label: text("Website address"), placeholder: "example.com", kind: "site" },
};
