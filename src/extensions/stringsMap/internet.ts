import { markupText, text } from "../../runtime/text/translate";

/** Types of the internet connection. The last text is shown while the IPv6 type does not allow the choice. */
export const wanType = {
  DHCP: {
    label: text("Automatic Configuration - DHCP"),
    description: markupText("Your router could get a new IP address each time it connects to the internet."),
    "description-disabled": markupText(
      "Your router could get a new IP address each time it connects to the internet. This setting can only be applied if IPv6 is set to automatic or passthrough.",
    ),
  },
  Static: {
    label: text("Static IP"),
    description: markupText("Your router has the same IP address each time it connects to the internet."),
    "description-disabled": markupText(
      "Your router has the same IP address each time it connects to the internet. This setting can only be applied if IPv6 is set to automatic.",
    ),
  },
  PPPoE: {
    label: text("PPPoE"),
    description: markupText("Your ISP uses usernames and passwords to manage access to accounts."),
    "description-disabled": markupText(
      "Your ISP uses usernames and passwords to manage access to accounts. This setting can only be applied if IPv6 is set to automatic or PPPoE.",
    ),
  },
  PPTP: {
    label: text("PPTP"),
    description: markupText("Creates a virtual private network (VPN) across TCP/IP-based data networks."),
    "description-disabled": markupText(
      "Creates a virtual private network (VPN) across TCP/IP-based data networks. This setting can only be applied if IPv6 is set to automatic.",
    ),
  },
  L2TP: {
    label: text("L2TP"),
    description: markupText("Combines Layer 2 Forwarding and PPTP."),
    "description-disabled": markupText(
      "Combines Layer 2 Forwarding and PPTP. This setting can only be applied if IPv6 is set to automatic.",
    ),
  },
  Bridge: {
    label: text("Bridge Mode"),
    description: markupText("Your router acts as a bridge to an existing router network."),
    "description-disabled": markupText(
      "Your router acts as a bridge to an existing router network. This setting can only be applied if IPv6 is set to automatic.",
    ),
  },
};

/** Types of the IPv6 connection. The last text is shown while the other connection type does not allow the choice. */
export const IPv6WANType = {
  Automatic: {
    label: text("Automatic"),
    description: markupText("Creates an unique device address from your router's IPv6 prefix."),
  },
  PPPoE: {
    label: text("PPPoE"),
    description: markupText("Your ISP uses usernames and passwords to manage access to accounts."),
    "description-disabled": markupText(
      "Your ISP uses usernames and passwords to manage access to accounts. This setting can only be applied if your connection type on the previous screen is also set to PPPoE.",
    ),
  },
  "Pass-through": {
    label: text("Passthrough"),
    description: markupText("Your router acts as an ethernet switch for IPv6 packets."),
    "description-disabled": markupText(
      "Your router acts as an ethernet switch for IPv6 packets. This setting can only be applied if your connection type on the previous screen is set to Automatic Connection - DHCP.",
    ),
  },
};

/** Whether a value is the router's choice or the user's */
export const mut = { auto: text("Auto"), manual: text("Manual") };
