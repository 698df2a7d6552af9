/*
 * Plays an older router's setup wizard: it turns a requested path into a small HTML page and takes
 * the forms those pages submit. In the page, submit hands the fields to the router through send,
 * then shows the objection that comes back or, without one, runs the next step. A new password is
 * passed on at once, while new Wi-Fi settings wait for a delay on the world's clock.
 */
import { checkRadio } from "./actions/wirelessap";
import { Refusal } from "./call";
import type { Router } from "./router";

export const wizardPort = "52000";
/**
 * Anchored and case-sensitive: a model such as "QX300" does not fit.
 */
export const wizardModels = /^(RV|KQ)/;

/** Milliseconds for which the Wi-Fi page is busy before the radios restart */
const applyTime = 3000;

/** `send` is the page's way to its router; it gives the router's objection, if there is one. */
const pageScript = `
  var CALDERA = {
    shared: { util: {
      setCookie: function (name, value) { document.cookie = name + "=" + encodeURIComponent(value) + ";path=/"; },
      getCookie: function (name) {
        var found = document.cookie.split("; ").find(function (entry) { return entry.indexOf(name + "=") === 0; });
        return found && decodeURIComponent(found.slice(name.length + 1));
      },
      deleteCookie: function (name) { document.cookie = name + "=;path=/;max-age=0"; }
    } },
    setup: { goToVerifiedPage: function (name) { go(name + ".html"); } }
  };
  function typedIn(id) { return document.getElementById(id).value; }
  function submit(form, fields, then) {
    var objection = send(form, fields);
    document.getElementById("objection").textContent = objection || "";
    if (!objection) then();
  }
  function showWorking() { document.querySelector("#header .working").style.display = "block"; }
  window.onbeforeunload = function () { return "Leave setup?"; };`;

/**
 * The task stands inside a double-quoted attribute, so its script has to keep to single quotes.
 */
const next = (task: string) => `<button id="nextButton" onclick="${task}">Next</button>`;
const link = (label: string, page: string) => `<button onclick="go('${page}')">${label}</button>`;
const field = (id: string, label: string) => `<input id="${id}" aria-label="${label}">`;

const welcome = `<h1>Set up your router</h1>${next("go('/ui/dynamic/setup/check_router_settings.html')")}
  ${link("License", "/ui/dynamic/eula/terms.html")}${link("Skip setup", "/ui/dynamic/setup/congratulations.html")}`;

/**
 * Keyed by the last part of the path, whatever folder comes before it. On the Wi-Fi page an
 * accepted form only shows the working sign; the second button is what leads on.
 */
const pages: Readonly<Record<string, string>> = {
  "welcome.html": welcome,
  "unsecured.html": welcome,
  "terms.html": "<h1>License</h1>",
  "check_router_settings.html": `<h1>Checking your router</h1>${next("go('change_radio_settings.html')")}`,
  "change_radio_settings.html": `<h1>Name your Wi-Fi</h1>
    ${field("wirelessSsidInput", "Wi-Fi name")}${field("wirelessPasswordInput", "Wi-Fi password")}
    ${next("submit('wifi', [typedIn('wirelessSsidInput'), typedIn('wirelessPasswordInput')], showWorking)")}
    ${link("I have joined the new Wi-Fi", "change_router_password.html")}`,
  "change_router_password.html": `<h1>Choose a router password</h1>${field("routerPasswordInput", "Router password")}
    ${next("submit('password', [typedIn('routerPasswordInput')], function () { go('congratulations.html'); })")}`,
  "congratulations.html": `<h1>Congratulations</h1>${next("go('account_intro.html')")}`,
  "account_intro.html": `<h1>Reach your router from anywhere</h1>${link("Create account", "/ui/create-account")}
    ${link("Sign in", "/ui/login-simple.html")}${link("Not now", "/ui/home.html")}`,
};

/** A page of an older router's own setup wizard. Its last page ends the factory state. */
export function serveWizard(
  router: Router,
  { pathname }: URL,
  hasCookies: boolean,
): { status: number; html?: string } {
  const name = pathname.split("/").at(-1) ?? "";
  router.world.log.add("router", `wizard ${pathname}`);
  // Comes before the lookup, so a request without cookies gets 403 even for an unknown page.
  if (!hasCookies) return { status: 403 };
  if (!pages[name]) return { status: 404 };
  // Serving the page is enough to change the setting, so "Skip setup" on the welcome page clears
  // the warning too.
  if (name === "congratulations.html") router.settings.unsecuredWiFiWarning = false;
  const header = `<div id="header"><span class="working" style="display:none"></span></div>`;
  // The script can stand first because it looks up elements only when its functions run. They find
  // them by the ids "header" and "objection", which must stay the same here.
  return { status: 200, html: `<script>${pageScript}</script>${header}${pages[name]}<p id="objection"></p>` };
}

/** Gives the router's objection, or nothing when it has taken the form. */
export function submitToWizard(
  router: Router,
  form: string,
  [first = "", second = ""]: string[],
): string | undefined {
  if (form === "password") {
    if (!first) return "Enter a password.";
    router.account.change(first, "");
    return undefined;
  }
  const { radios } = router.settings.radios;
  const changes = { ssid: first, wpaPersonalSettings: { passphrase: second } };
  try {
    // Tries the merged settings on each radio before any is changed: if the second one refuses,
    // the first still keeps its old name.
    for (const { settings } of radios) checkRadio({ ...settings, ...changes });
  } catch (error) {
    if (error instanceof Refusal) return "Check the name and the password.";
    throw error;
  }
  // The form counts as accepted before this runs. Each radio's settings are spread anew after the
  // 3000 ms, so other settings changed meanwhile survive, while wpaPersonalSettings is replaced as
  // a whole.
  router.world.clock.after(applyTime, () => {
    for (const radio of radios) radio.settings = { ...radio.settings, ...changes };
    router.restartWifi();
  });
  return undefined;
}
