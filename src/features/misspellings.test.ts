import { test } from "vitest";
import type { vrex as client } from "../corvex-lib/corvex-vrex";
import type { VantrelModel } from "../extensions/models/vantrelModel";
import type { Radio } from "../extensions/models/wireless/radio";
import type { FormBuilder } from "../extensions/ui/forms/formBuilder";
import type { ListOptions } from "../extensions/ui/forms/listBuilder";
import type { PageBaseView } from "../extensions/views/pageBaseView";
import type { row as drawRow } from "../partials/row";
import type { navigate as open } from "../runtime/navigate";

// The compiler runs these tests: the type check fails when a line marked as an error is accepted. Each mistake stands
// below its correct form, so that it is refused for the mistake alone. The functions are never called.

test("a misspelt view path or a wrong option does not compile", () => {
  (navigate: typeof open, page: PageBaseView, model: Radio, row: typeof drawRow) => {
    navigate("vantrel_wireless");
    // @ts-expect-error
    navigate("vantrel_wirless");
    navigate("vantrel_login/login2", { loginType: "cloud", replace: true });
    // @ts-expect-error
    navigate("vantrel_login/login2", { loginTyp: "cloud", replace: true });
    // @ts-expect-error
    navigate("vantrel_login/login2", { backButtonPath: "vantrel_logn" });
    // @ts-expect-error
    navigate("vantrel_login/signup", { loginType: "cloud" });
    navigate("vantrel_bridgemode/index", { title: "Priority" });
    // @ts-expect-error
    navigate("vantrel_bridgemode/index", { title: model });
    page.navigate("vantrel_login/signup");
    // @ts-expect-error
    page.navigate("vantrel_login/singup");
    // @ts-expect-error The screen needs its machine.
    navigate("vantrel_connectivity/offline");
    // @ts-expect-error
    page.navigate("vantrel_connectivity/offline", {});
    row({ title: "", view: "vantrel_login/signup" });
    // @ts-expect-error
    row({ title: "", view: "vantrel_connectivity/offline" });
  };
});

test("a misspelt action does not compile", () => {
  (vrex: typeof client, Base: typeof VantrelModel) => {
    void vrex.send("/core/Reboot");
    // @ts-expect-error
    void vrex.send("/core/Rebot");
    // @ts-expect-error
    void vrex.sendLocal("/core/Rebot");
    // @ts-expect-error
    vrex.transaction().add("/core/Rebot");
    class Correct extends Base {
      override readonly getCommand = "/router/GetLANSettings";
      override readonly setCommand = "/router/SetLANSettings";
    }
    class Misspelt extends Base {
      // @ts-expect-error
      override readonly getCommand = "/router/GetLanSettings";
      // @ts-expect-error
      override readonly setCommand = "/router/SetLanSettings";
    }
    return [Correct, Misspelt];
  };
});

test("a misspelt form path does not compile", () => {
  (form: FormBuilder<Radio>, list: (options: ListOptions<Radio>) => void) => {
    form.build(["settings.ssid"], { "settings.ssid": { label: "Name" } });
    // @ts-expect-error
    form.build(["settings.sid"]);
    // @ts-expect-error
    form.build(["settings.ssid"], { "settings.sid": { label: "Name" } });
    list({ attr: "settings.mode" });
    // @ts-expect-error
    list({ attr: "settings.mod" });
  };
});
