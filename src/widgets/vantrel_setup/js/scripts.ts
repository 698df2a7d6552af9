// What runs in the wizard's pages. These are constant texts: nothing from outside may become part of one.

const util = "CALDERA.shared.util";

/** Both hold a password in the clear. */
export const cookies = { wifi: "networkCredentials", admin: "admin-pass" } as const;
type Cookie = (typeof cookies)[keyof typeof cookies];

const onNext = (task: string) => `
  (function () {
    var task = ${task};
    document.getElementById("nextButton").addEventListener("click", task, true);
    document.addEventListener("keydown", function (event) { if (event.keyCode === 13) task(); }, true);
  })();`;

export const scripts = {
  read: (cookie: Cookie) => `${util}.getCookie("${cookie}")`,
  delete: (cookie: Cookie) => `${util}.deleteCookie("${cookie}")`,

  allowLeaving: "window.onbeforeunload = null;",

  openLikeLinks: `
    window.open = function (url) {
      var link = document.createElement("a");
      link.href = url;
      link.target = "_blank";
      link.click();
    };
    undefined;`,

  addCloseControl: `
    (function () {
      var close = document.createElement("button");
      close.id = "iab-close-icon";
      close.textContent = "×";
      close.addEventListener("click", function () { history.back(); });
      document.body.appendChild(close);
    })();`,

  /** The page shows its busy indicator only for values that it has accepted. */
  watchWifi: `
    ${util}.deleteCookie("${cookies.wifi}");
    ${onNext(`function () {
      clearInterval(window.wifiWatch);
      window.wifiWatch = setInterval(function () {
        if (document.querySelector("#header .working").style.display !== "block") return;
        clearInterval(window.wifiWatch);
        ${util}.setCookie("${cookies.wifi}", JSON.stringify([
          document.getElementById("wirelessSsidInput").value,
          document.getElementById("wirelessPasswordInput").value
        ]));
      }, 1000);
    }`)}`,

  watchAdminPassword: onNext(`function () {
    ${util}.setCookie("${cookies.admin}", document.getElementById("routerPasswordInput").value);
  }`),

  goToRouterPassword: `CALDERA.setup.goToVerifiedPage("change_router_password");`,
};

/** The wizard was made for a desktop's window. */
export const wizardStyles = `
  body { max-width: 100vw; -webkit-text-size-adjust: 100%; }
  input, select { font-size: 16px; }
  #iab-close-icon { position: fixed; top: 8px; right: 8px; width: 44px; height: 44px; border: 0; border-radius: 50%; font-size: 24px; }
`;
