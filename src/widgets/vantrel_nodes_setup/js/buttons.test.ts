/*
 * Opens the screens of the state machines in a simulated app and fails when a screen sends an
 * event that its state has no transition for. statesOf joins a machine's table with its views and
 * puts a small double in the machine's place, which records events instead of acting on them. The
 * first test clicks the controls of each screen one by one, and the second fills in the forms of
 * four machines. A new machine folder with a table is picked up by the first test without a change
 * here.
 */
import { expect, test } from "vitest";
import { orders } from "../../../../simulator/orders";
import { provider } from "../../../../simulator/router/modem";
import { type App, startApp } from "../../../../testing/startApp";
import { type Answer, answer, form, usualAnswers } from "../../../../testing/throughSetup";
import type { MachineTable } from "../../../runtime/machine";
import type { View, Views } from "../../../shared/machines/machineViewManager";

type Table = MachineTable<object, string, string, string, string, string>;

const folder = "../../../shared/machines";
/**
 * The glob patterns have to be literal strings, so they repeat the folder constant instead of
 * using it. Without the eager option each entry is a function that loads its module when called.
 */
const tables = import.meta.glob<Table>(["../../../shared/machines/*/table.ts", "!**/safeBrowsingMachine/*"], {
  import: "table",
});
const allViews = import.meta.glob<Views<unknown, string>>("../../../shared/machines/*/views.ts", {
  import: "views",
});

const controls = ".page :is([data-event], [data-link] > [role=button])";
const textFields = ".page input:not([type=checkbox], [type=radio])";

/** How each form is filled in and sent */
const forms: Record<string, Answer> = {
  signUp: usualAnswers.signUp,
  login: usualAnswers.login,
  // The form answers with a message on top, which has to be closed before the screen can go on.
  forgotPassword: async (user) => {
    await form({ "Email Address": "owner@example.com" }, "Reset Password")(user);
    await user.tap("Close");
  },
  addPhoneNumber: "Next",
  wifiSettings: usualAnswers.wifiSettings,
  askToReplace: usualAnswers.askToReplace,
  newNodeLocation: form({ Name: "Sail loft" }, "Next"),
  pppoeDetected: form({ Username: provider.pppoe.username, Password: provider.pppoe.password }, "Next"),
  staticIP: form(
    {
      "IP Address": provider.static.ipAddress,
      "Subnet mask": provider.static.subnetMask,
      "Default gateway": provider.static.gateway,
      "DNS 1": "198.51.100.53",
    },
    "Next",
  ),
};

async function screensOf(name: string): Promise<{ views: Views<unknown, string>; newContext(): object }> {
  // This machine keeps its screens in a view manager as a plain map from state to screen, so they
  // are wrapped here into the shape that the other machines' views have.
  if (name !== "iceMachine") {
    const { freshSetupContext } = await import("../../../shared/machines/setup/context");
    // A machine without a views file gets an empty map, and then none of its states is opened.
    return { views: (await allViews[`${folder}/${name}/views.ts`]?.()) ?? {}, newContext: freshSetupContext };
  }
  const { freshContext } = await import("../../../shared/machines/iceMachine/context");
  const { screens } = await import("../../../shared/viewManagers/iceMachineViewManager");
  const rows = Object.entries(screens).map(([state, screen]) => [state, { screen } as View<unknown>]);
  return {
    views: Object.fromEntries(rows),
    // The spread copies only the top level. Device and credentials are therefore made anew, so
    // that one state's screen cannot change them for the next.
    newContext: () => ({ ...freshContext, device: {}, credentials: {} }),
  };
}

/** Each state that has a screen, with a stand-in for its machine that notes the events that the state would drop */
async function statesOf(app: App, name: string) {
  const { Emitter } = await import("../../../runtime/emitter");
  const {
    id,
    states,
    on: everywhere,
  } = await (tables[`${folder}/${name}/table.ts`] as () => Promise<Table>)();
  const { views, newContext } = await screensOf(name);

  // A state that is not tested returns an empty list, which flatMap drops from the result.
  return Object.entries(states).flatMap(([currentState, { on, after, request }]) => {
    const context = newContext();
    const { screen, options } = views[currentState] ?? {};
    const named = typeof screen === "function" ? screen(context) : screen;
    // Skips states without a screen and those whose screen belongs to another widget,
    // vantrel_router_admin or one starting with vantrel_setup. The setup widget's own name,
    // vantrel_nodes_setup, does not match.
    if (!named || /^vantrel_(router_admin|setup)/.test(named)) return [];
    // A bare name belongs to this widget: "login" becomes "vantrel_nodes_setup/login", and its
    // key, the part after the slash, is "login" again. The key also looks up the answer in forms.
    const path = named.startsWith("vantrel_") ? named : `vantrel_nodes_setup/${named}`;
    const key = path.split("/")[1] as string;

    const sent: string[] = [];
    // Transitions that the table declares for the whole machine count as well as the state's own.
    const can = (event: string) => event in { ...everywhere, ...on };
    // Sending only records the event, so the state stays where it is and several controls can be
    // tried against it.
    const service = { can, send: (event: string) => sent.push(event), currentState, follow: () => () => {} };
    const machine = { id, currentState, context, service, event: new Emitter() };
    const open = async () => {
      await app.open("vantrel_login");
      await app.open(path, { ...options, machine });
      await app.until(() => app.path.includes(key), 5);
    };
    // The monitor's screens stay up while it waits to look again.
    const movesOn = Boolean(request || (after && name !== "iceMachine"));
    // A state with a request or a timer is left out, because it moves on by itself and may ignore
    // a button meanwhile. Only states at rest must know each event.
    const dropped = () =>
      sent.filter((event) => !can(event) && !movesOn).map((event) => `${currentState}: ${event}`);
    return [{ key, open, sent, dropped }];
  });
}

test.each(Object.keys(tables).map((path) => path.split("/").at(-2) as string))(
  "%s: every screen opens, and a state at rest takes each button that it shows",
  async (name) => {
    const app = await startApp({ scene: "newHomePluggedIn" });
    const states = await statesOf(app, name);
    for (const { key, open } of states) {
      // A screen with text fields must have an entry in forms, so a new form cannot go without an
      // answer for the second test.
      await open();
      // The router's password is announced on the emitter.
      if (app.all(textFields).length > 0) expect([...Object.keys(forms), "routerPassword"]).toContain(key);
      // The controls are counted once but looked up again after each opening, since a click may
      // have replaced the page.
      for (const index of app.all(controls).keys()) {
        if (index > 0) await open();
        app.all(controls)[index]?.click();
        await app.wait(1);
        // A click may bring up an alert, which is closed so that it does not cover the next
        // opening.
        if (app.all("[role=alertdialog]").length > 0) await app.back();
      }
    }
    // The lists have grown over all openings, so one look at the end covers each click and names
    // the state with the event.
    expect(states.flatMap(({ dropped }) => dropped())).toEqual([]);
    expect(app.errors).toEqual([]);
  },
);

test.each(["setup", "setupWifiMachine", "setupLocationMachine", "internetCheckMachine"])(
  "%s: a state takes what its form sends",
  async (name) => {
    const app = await startApp({
      signedIn: "local",
      arrange: (world) => void orders.lineIs(world, { kind: "any" }),
    });
    app.sandbox.globalEvent.emit("setupStarted");
    for (const { key, open, sent, dropped } of await statesOf(app, name)) {
      const submit = forms[key];
      if (!submit) continue;
      await open();
      await app.wait(1);
      // Drops what opening the screen sent, so that the wait below ends on the form's own event.
      // The array is emptied in place because dropped and the double hold on to this same one.
      sent.length = 0;
      await answer(app, submit);
      await app.until(() => sent.length > 0, 200);
      expect(dropped()).toEqual([]);
    }
  },
);
