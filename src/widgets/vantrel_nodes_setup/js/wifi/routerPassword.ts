import { vrex } from "../../../../corvex-lib/corvex-vrex";
import { isRefusedPassword } from "../../../../corvex-lib/corvex-vrex/answer";
import { opensRouter } from "../../../../extensions/discoveredRouters/opensRouter";
import { adminPasswordModel } from "../../../../extensions/models/adminPasswordModels";
import { globalEvent } from "../../../../runtime/globalEvent";
import { t, text } from "../../../../runtime/text/translate";
import type { SetupEvent } from "../../../../shared/machines/setup/events";
import type { Step } from "../../../../shared/stepLayout";
import { failureOf } from "../../../../vrex-js/failure";
import { SetupForm } from "../setupForm";

/** Gives the new parent its admin password, for a setup without an account. */
export class RouterPassword extends SetupForm<typeof adminPasswordModel> {
  override model = adminPasswordModel.draft();
  /** The password of an earlier attempt, which the node may have taken without saying so */
  #inDoubt: string | undefined;

  get #hasHint(): boolean {
    return vrex.isServiceSupported("/core/Core3");
  }

  override beforeRender(): void {
    this.model.set({ adminPassword: "", passwordHint: "" });
    this.#inDoubt = undefined;
    super.beforeRender();
  }

  step(): Step<SetupEvent> {
    const fields = this.formBuilder.build(
      this.#hasHint ? ["adminPassword", "passwordHint"] : ["adminPassword"],
      {
        adminPassword: {
          label: text("Router Password"),
          kind: "password",
          autocomplete: "new-password",
          maxlength: 64,
        },
        passwordHint: { label: text("Router Password Hint"), kind: "lines" },
      },
    );
    return {
      title: t("Create your router password"),
      lines: [t("Use this password to complete setup without an internet connection.")],
      body: this.form(fields, t("Next")),
    };
  }

  protected async submit(): Promise<void> {
    const { connectivity, nativeCommunicationsManager, uiInterface } = this.sandbox;
    const { adminPassword } = this.model.attributes;
    this.hideFailMsg();
    if (!(await uiInterface.during("", () => this.#save()))) {
      this.showFailMsg(this.#inDoubt && t("We can't reach your router"));
      return;
    }
    this.showConfirmationMsg();
    globalEvent.emit("formSave");
    void connectivity.setCredentials({ adminPassword });
    nativeCommunicationsManager.sendInfoToNative({ type: "adminPassword", adminPassword });
    this.options.machine.event.emit("setRouterPassword", adminPassword);
  }

  async #save(): Promise<boolean> {
    const { adminPassword } = this.model.attributes;
    const earlier = this.#inDoubt;
    if (earlier && (await this.#opensNode(earlier))) {
      const { connectivity } = this.sandbox;
      await connectivity.setCredentials({ adminPassword: earlier });
      await connectivity.checkIfBehindRouter();
    }
    try {
      await this.model.save(this.#hasHint ? ["adminPassword", "passwordHint"] : ["adminPassword"], {
        isQuiet: true,
      });
      return true;
    } catch (error) {
      const failure = failureOf(error);
      if (failure.result === "ErrorInvalidAdminPassword") this.model.errorHandler.receive(failure);
      // When only the answer was lost, the factory password opens the node no more.
      else if (failure.kind !== "refused" || isRefusedPassword(failure)) {
        this.#inDoubt ??= adminPassword;
        return this.#opensNode(adminPassword);
      }
      return false;
    }
  }

  async #opensNode(password: string): Promise<boolean> {
    const [node] = this.sandbox.discoveredRouters.getRouterBySerialNumber(
      this.context.parent?.serialNumber ?? "",
    );
    if (!node) return false;
    const opens = await opensRouter(node, password).catch(() => undefined);
    if (password === this.#inDoubt && opens !== undefined) this.#inDoubt = undefined;
    return opens === true;
  }
}
