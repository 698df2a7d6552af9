import { settings } from "../../../runtime/settings";
import { t } from "../../../runtime/text/translate";
import { getUrlForKbByArticle } from "../../../shared/sharedFunctions/webPages";

interface Topic {
  title: string;
  entries: readonly { title: string; location: string }[];
}

const article = (title: string, number: string) => ({ title, location: getUrlForKbByArticle(number) });

export function topics(): readonly Topic[] {
  const portal = { portal: settings.cloudDomain };
  return [
    {
      title: t("Setup"),
      entries: [
        article(t("Can't add child nodes to network"), "333430#Q1PlaceNodes"),
        article(
          t("No internet connection/parent node's light is red after disconnecting and reconnecting modem"),
          "48464",
        ),
      ],
    },
    {
      title: t("Connectivity"),
      entries: [
        article(t("Child node keeps losing connection"), "333430#Q2NodeConnection"),
        article(t("Devices losing connection"), "333430#Q3DeviceConnection"),
        article(t("Devices cannot connect to WiFi"), "316292"),
        article(t("Devices not connecting to best node"), "333430#Q4DeviceNode"),
      ],
    },
    {
      title: t("Speed"),
      entries: [
        article(t("My internet speed is slow"), "333431#q2"),
        article(t("Specific device's speed is slow"), "333431#q3"),
        article(t("Internet speed dropped after adding another node"), "333431#q4"),
      ],
    },
    {
      title: t("Password & Access"),
      entries: [
        article(t("Log in to router using router password"), "274484#q1"),
        article(t("Forgot router password"), "274484#q4"),
        article(t("Change WiFi name or password"), "203471"),
        {
          title: t("Change Guest WiFi name or password"),
          location: `${settings.website}/us/support-article/?articleNum=203467`,
        },
        article(t("Forgot Vantrel Skylane account password"), "274484#q4"),
        article(t("Can't log in to the app or {portal} remotely?", portal), "274484#r10"),
        article(t("Log in on the web at {portal}", portal), "274484#q3"),
        article(t("Access router locally through a web browser"), "274484#q3"),
      ],
    },
    {
      title: t("Subscriptions"),
      entries: [article(t("Vantrel Vigil FAQ"), "316747"), article(t("Vantrel Bastion FAQ"), "315032")],
    },
    { title: t("Integration"), entries: [article(t("Apple HomeKit"), "316767")] },
    {
      title: t("Hardware"),
      entries: [
        article(t("What do the lights on my node mean?"), "217443"),
        article(t("How to factory reset your node"), "224178"),
        article(t("Node keeps restarting"), "333429#Restarting"),
        article(t("Node lights not working"), "333429#LightNotWorking"),
        article(t("Node not turning on"), "333429#NotTurningOn"),
        article(t("Ethernet ports not working"), "333429#PortsNotWorking"),
      ],
    },
  ];
}
