/*
 * Four screens of the slow-internet wizard, each a `step()` that describes what is drawn and an
 * `answers` table that handles the events its buttons and links raise. Troubleshooter leads to the
 * checklist, and CheckDevice to StillHaveIssues, which restarts the router or closes the wizard.
 * ExternalSpeedTest is a side trip that returns to where it was opened. They share the
 * troubleshooting record, which is marked when a check is done and reset when a run ends.
 */
import diagnostics from "../../../../assets/setup/diagnostics.svg";
import restart from "../../../../assets/setup/restart.svg";
import signal from "../../../../assets/setup/signal.svg";
import { reboot } from "../../../../extensions/connectivity/reboot";
import { settings } from "../../../../runtime/settings";
import { markup, t } from "../../../../runtime/text/translate";
import { getUrlForKbByArticle, linkToExternalWebsite } from "../../../../shared/sharedFunctions/webPages";
import { linked, type Step } from "../../../../shared/stepLayout";
import { markChecked, resetRecord } from "../../../../shared/troubleshooting/record";
import { TroubleshootingPage, tip } from "../troubleshootingPage";
import { closeTroubleshooter } from "./leaving";

export class Troubleshooter extends TroubleshootingPage<"START"> {
  override viewName = "troubleshooter";
  readonly answers = {
    START: () => {
      this.sandbox.mintReport.logEvent("TroubleShooter - Open", {});
      this.navigate("vantrel_troubleshooting/confirmNotNetwork");
    },
    // Closing on the first screen empties the record and replaces this screen with the dashboard,
    // while the later steps go through `closeTroubleshooter`.
    CLOSE: () => {
      resetRecord();
      this.navigate("vantrel_homescreen", { replace: true });
    },
  };

  step(): Step<"START"> {
    return {
      title: t("Troubleshooter"),
      lines: [t("We'll guide you through common scenarios and tools to help.")],
      picture: diagnostics,
      main: ["START", t("Start")],
    };
  }
}

export class CheckDevice extends TroubleshootingPage<"NEXT" | "READ"> {
  override viewName = "checkDevice";
  readonly answers = {
    NEXT: () => this.navigate("vantrel_troubleshooting/stillHaveIssues"),
    // Raised by the link inside the advice and not by a button, so `step()` names only `NEXT` as
    // its main event.
    READ: () => linkToExternalWebsite(getUrlForKbByArticle("333431#q3")),
    CLOSE: closeTroubleshooter,
  };

  step(): Step<"NEXT"> {
    return {
      title: t("Now let's check your devices"),
      body: [
        tip(
          t("Take a look at your device's signal"),
          linked(
            "READ",
            markup(
              "If your devices have a weak signal, either get closer to a node or confirm your nodes are placed properly for maximum coverage. <span class='link'>Read more</span>",
            ),
          ),
        ),
        tip(
          t("Turn WiFi off and on, or restart your devices."),
          t(
            "A new connection fixes many issues. If your device has WiFi settings, disable and enable the WiFi. For other devices, you can restart by unplugging.",
          ),
        ),
      ],
      main: ["NEXT", t("Continue")],
    };
  }
}

export class StillHaveIssues extends TroubleshootingPage<"RESTART"> {
  override viewName = "stillHaveIssues";
  /**
   * `CLOSE` serves both the cross in the header and the second button.
   */
  readonly answers = { RESTART: () => this.#restartRouter(), CLOSE: closeTroubleshooter };

  step(): Step<"RESTART" | "CLOSE"> {
    return {
      title: t("Still having issues?"),
      lines: [t("Starting fresh could fix a lot of WiFi issues.")],
      picture: restart,
      main: ["RESTART", t("Restart Router")],
      others: [["CLOSE", t("Close Troubleshooter")]],
    };
  }

  /**
   * The record is reset before the reboot, so it is gone even if the restart fails. A rejected
   * reboot counts as not back and leaves the user on this screen. `isShown` is asked after the
   * wait, since the user may have moved on and must not be pulled to the dashboard.
   */
  async #restartRouter(): Promise<void> {
    resetRecord();
    const isBack = await reboot(this).catch(() => false);
    if (isBack && this.isShown) this.navigate("vantrel_homescreen");
  }
}

export class ExternalSpeedTest extends TroubleshootingPage<"VISIT"> {
  override viewName = "externalSpeedTest";
  readonly answers = {
    VISIT: () => {
      // Opening the site is enough to count as checked; no result comes back from it.
      markChecked("speedTest");
      linkToExternalWebsite(settings.speedTests.provider.address);
    },
    // Here the cross only steps back, so the wizard and its record go on.
    CLOSE: () => this.backButtonCallback(),
  };

  step(): Step<"VISIT"> {
    const { name } = settings.speedTests.provider;
    return {
      title: t("Confirm you're getting the speeds you signed up for"),
      lines: [
        t("Free online tools such as {name} check your download and upload speeds.", { name }),
        t(
          "Online speed checks only show speeds on the device perfoming the check. Make sure you have a strong WiFi signal to get a true reading.",
        ),
      ],
      picture: signal,
      main: ["VISIT", name],
    };
  }
}
