/*
 * Reads the hint of the router's admin password, sets a new password, checks an entered one and
 * tells how many wrong attempts are left. Setting has a base model and a subclass that adds a
 * reset code. Checking goes one of two ways, chosen by countsAttempts from the router's services,
 * and the same function decides whether the attempts status is supported. Attempt counts arrive by
 * two roads: in the output of a refused check, which the checking model's predicates take as an
 * argument, and in the answer to the status command, which the last model stores.
 */
import { vrex } from "../../corvex-lib/corvex-vrex";
import type { ActionPath, Empty } from "../../corvex-lib/corvex-vrex/actions";
import type { Answer } from "../../corvex-lib/corvex-vrex/contract";
import { checkRuleSet, failuresOf, ruleSet, ruleSetInterop } from "../../corvex-lib/validation";
import type { FieldConfig } from "../../corvex-lib/vrex-field-config/field";
import { passwordRequirementsTemplate } from "../../partials/passwordRequirements";
import { create } from "../../runtime/create";
import { markup, markupText, text } from "../../runtime/text/translate";
import type { FailureFields } from "../../vrex-js/failure";
import type { ErrorTable } from "../errorHandler/errorTable";
import type { ValidationOptions } from "../ui/forms/dynamicValidation";
import type { FetchOptions } from "./remoteModel";
import { VantrelModel } from "./vantrelModel";

interface AdminPassword {
  adminPassword: string;
  passwordHint: string;
}

const beforeForm = { element: ".form", attach: "before" } as const;
const beforeCountDown = { element: ".countDownTimer", attach: "before" } as const;
const unexpected = { ...beforeForm, message: markupText("Sorry. We have encountered an unexpected error.") };

/** The router's admin password with its hint. */
class AdminPasswordModel<Form extends AdminPassword = AdminPassword> extends VantrelModel<Form> {
  override readonly getCommand = "/core/GetAdminPasswordHint";
  /**
   * The wide type is needed: a readonly field without it would have this one literal as its type,
   * and NodeAdminPasswordModel could not put its own command in its place.
   */
  override readonly setCommand: ActionPath = "/core/SetAdminPassword";
  override writesUnread = true;
  /**
   * The cast hides that only the base fields are filled. A subclass with more fields has to
   * override defaults, as the one with resetCode does.
   */
  override defaults = () => ({ adminPassword: "", passwordHint: "" }) as Form;
  override formBuilder: FieldConfig = {
    adminPassword: {},
    passwordHint: { options: { disabled: false } },
  };
  override validation = {
    adminPassword: ruleSetInterop.adminPassword(),
    passwordHint: { fn: (hint: unknown) => this.#checkHint(String(hint ?? "")) },
  };
  /**
   * The hint is judged against the password, so a change of the password has the hint checked
   * again. Without validateOtherAttributes, a hint that was fine could keep its verdict after the
   * password became part of it.
   */
  override validationOptions: ValidationOptions = {
    dynamicValidation: {
      adminPassword: [
        "hasUpperAndLowerCase",
        "hasAtLeastOneNumber",
        "minLength",
        "hasPasswordSpecialCharacter",
      ],
    },
    validationTemplate: { adminPassword: passwordRequirementsTemplate },
    forceDynamicValidation: true,
    validateOtherAttributes: { adminPassword: { attributesToValidate: ["passwordHint"] } },
  };
  /**
   * The checking model below gives the same code its own text about an incorrect password; while
   * setting one, the general message is shown.
   */
  override errorHandlerConfig: ErrorTable = { ErrorInvalidAdminPassword: unexpected };

  /**
   * Names the fields to send, so an attribute that a subclass adds stays behind unless its own
   * toJSON adds it.
   */
  override toJSON(): Partial<Form> {
    const { adminPassword, passwordHint } = this.attributes;
    return { adminPassword, passwordHint } as Partial<Form>;
  }

  /** To be called just before a save. */
  setConfirmationMessage(): void {
    // The plural needs both fields to differ from originalState: a new hint with the old password
    // gives "Change was saved." After the save the two states may no longer differ, hence the
    // order. With no original state, both fields count as changed.
    const { originalState: before, attributes } = this;
    const isAllChanged =
      before?.adminPassword !== attributes.adminPassword && before?.passwordHint !== attributes.passwordHint;
    this.confirmationMessage = isAllChanged ? text("Changes were saved.") : text("Change was saved.");
  }

  /**
   * The rule needs hint and password together, so both travel in param. The first failure is the
   * message; an empty list gives undefined, which means the hint is valid.
   */
  #checkHint(hint: string): string | undefined {
    const param = { hint, password: this.attributes.adminPassword };
    return failuresOf({ noPasswordInHint: { param } }, hint, "passwordHint", this.attributes)[0];
  }
}

export const adminPasswordModel = create(AdminPasswordModel);

/** The admin password that is set anew with the recovery key. */
class NodeAdminPasswordModel extends AdminPasswordModel<AdminPassword & { resetCode: string }> {
  override readonly setCommand = "/nodes/setup/SetAdminPassword";
  override defaults = () => ({ resetCode: "", adminPassword: "", passwordHint: "" });
  override formBuilder: FieldConfig = {
    adminPassword: { edit: { label: text("New Password") }, infoMessage: " " },
    passwordHint: { edit: { label: text("Password Hint (optional)"), infoMessage: " ", placeholder: " " } },
  };

  /**
   * The base picks just the password and the hint, so the reset code has to be added here to reach
   * the router.
   */
  override toJSON() {
    return { ...super.toJSON(), resetCode: this.attributes.resetCode };
  }
}

export const nodeAdminPasswordModel = create(NodeAdminPasswordModel);

/** What the router says when it refuses a password. */
type RefusedCheck = FailureFields & { output?: { attemptsRemaining?: number; delayTimeRemaining?: number } };

/**
 * A refusal without a count is taken as 5 left, so it is neither the last attempt nor a lockout.
 */
const attemptsLeft = (refusal: RefusedCheck): number => refusal.output?.attemptsRemaining ?? 5;

interface CheckOptions extends FetchOptions {
  /** Of the router that is asked, where it is not the signed-in one */
  services?: readonly string[] | undefined;
}

/** Whether a router counts wrong passwords and keys; without services, whether the signed-in one does. */
export const countsAttempts = (
  services: readonly string[] = vrex.cache.deviceInfo?.services ?? [],
): boolean => services.some((service) => service.includes("/core/Core7"));

interface PasswordCheck {
  adminPassword: string;
  /** The router took the last one. */
  validPassword?: boolean;
}

/** Asks the router whether a password is the admin password. */
class CheckAdminPasswordModel extends VantrelModel<PasswordCheck, Empty> {
  /**
   * Reading and writing name the same command because a check can go out either way; fetch picks
   * the way.
   */
  override readonly getCommand = "/core/CheckAdminPassword";
  override readonly setCommand = "/core/CheckAdminPassword";
  /**
   * A repeated request with a wrong password could cost the user another attempt.
   */
  override sendSettings = { noRetries: true };
  override writesUnread = true;
  override defaults = () => ({ adminPassword: "" });
  override formBuilder: FieldConfig = { adminPassword: { label: "", infoMessage: "" } };
  override validation = { adminPassword: ruleSet.adminPassword };
  /**
   * ErrorInvalidAdminPassword and ErrorPasswordCheckDelayed share one text; they are also the two
   * codes that isErrorWithCountDownTimer accepts.
   */
  override errorHandlerConfig: ErrorTable = {
    ErrorUnauthorized: { ...beforeForm, message: markupText("Sorry that's the incorrect password.") },
    timeout: {
      ...beforeForm,
      message: markupText("Your request timed out. Please check your connection and try again."),
    },
    ErrorInvalidAdminPassword: { ...beforeCountDown, message: markupText("Incorrect password.") },
    ErrorPasswordCheckDelayed: { ...beforeCountDown, message: markupText("Incorrect password.") },
    ErrorInvalidAdminPasswordLastAttempt: {
      ...beforeCountDown,
      message: markupText(
        "Incorrect password. Access will be locked to protect you if the next attempt is incorrect.",
      ),
    },
    ErrorAdminAccountLocked: {
      ...beforeCountDown,
      message: markupText(
        'Access locked. Too many failed attempts to log in.<br><span class="localAccessLocked">How to regain access</span>',
      ),
    },
    ErrorInvalidOutput: unexpected,
    ErrorPasswordComplexity: {
      ...beforeCountDown,
      message: markupText(
        "We've updated our password requirements to keep your account secure. Please <span class='weakPassword'>create a new one</span>.",
      ),
    },
  };

  /**
   * The sign-in check. Newer routers get the password in the request; for the others it has to be in the
   * credentials before.
   */
  override fetch({ services, ...options }: CheckOptions = {}): Promise<Answer<Empty>> {
    // Cleared before the request, so that a failed check cannot leave the true of an earlier one
    // standing.
    this.set("validPassword", false);
    // Undefined services fall back to those of the signed-in router, and without its device info
    // to an empty list, which means no. The test looks for a substring, so a longer service name
    // that contains "/core/Core7" counts too.
    const isInRequest = countsAttempts(services);
    return isInRequest ? (this.save(null, options) as Promise<Answer<Empty>>) : super.fetch(options);
  }

  /**
   * Turns the result code into an attribute: "OK" gives true, any other result false.
   */
  override parse({ result }: Answer) {
    return { validPassword: result === "OK" };
  }

  /**
   * Leaves validPassword out of the request, as it is this model's own note.
   */
  override toJSON() {
    return { adminPassword: this.attributes.adminPassword };
  }

  /**
   * The anchors matter: "_ErrorInvalidAdminPassword" matches, while
   * "ErrorInvalidAdminPasswordLastAttempt" does not, though it begins the same. A missing result
   * becomes "" and gives false.
   */
  isErrorWithCountDownTimer({ result = "" }: RefusedCheck): boolean {
    return /^_?Error(PasswordCheckDelayed|InvalidAdminPassword)$/.test(result);
  }

  isLastAttempt(refusal: RefusedCheck): boolean {
    return attemptsLeft(refusal) === 1;
  }

  notAttemptsLeft(refusal: RefusedCheck): boolean {
    return attemptsLeft(refusal) === 0;
  }

  /**
   * A missing count is 0 here, not 5, so no number is shown that the router did not send. 3 gives
   * true; 1 and 0 give false.
   */
  shouldShowAttemptsRemainingText({ output }: RefusedCheck): boolean {
    return (output?.attemptsRemaining ?? 0) > 1;
  }

  /** Passwords that were set under older rules are still right, but no longer good enough. */
  isPasswordComplex(): boolean {
    // Uses the rules for setting a new password, not the ones in this model's validation.
    return checkRuleSet(ruleSetInterop.adminPassword, this.attributes.adminPassword);
  }
}

export const checkAdminPasswordModel = create(CheckAdminPasswordModel);

/**
 * Stands for "no wrong attempt so far" as well as for an unknown count. attemptsLeft has the same
 * number as its own fallback.
 */
const maxRemainingAttempts = 5;

interface AuthStatus {
  attemptsRemaining: number;
  /** Seconds; empty while nobody has to wait */
  delayTimeRemaining: number | "";
}

/** How many wrong passwords the router still takes. */
class AdminPasswordAuthStatusModel extends VantrelModel<AuthStatus> {
  readonly maxRemainingAttempts = maxRemainingAttempts;
  override readonly getCommand = "/core/GetAdminPasswordAuthStatus";
  override defaults = (): AuthStatus => ({ attemptsRemaining: maxRemainingAttempts, delayTimeRemaining: "" });

  isSupported(services?: readonly string[]): boolean {
    return countsAttempts(services);
  }

  /**
   * Fills both fields whatever the router leaves out: { attemptsRemaining: 2 } gives 2 and an
   * empty delay, and no output gives 5 and an empty delay.
   */
  override parse({ output }: Answer<Partial<AuthStatus>>): AuthStatus {
    const { attemptsRemaining = maxRemainingAttempts, delayTimeRemaining = "" } = output ?? {};
    return { attemptsRemaining, delayTimeRemaining };
  }

  /**
   * True from 0 to 4. The full count of 5 and negative numbers are no error.
   */
  isErrorScenario(): boolean {
    const { attemptsRemaining } = this.attributes;
    return attemptsRemaining >= 0 && attemptsRemaining < maxRemainingAttempts;
  }

  /**
   * Meant for a state in which isErrorScenario is true; with the full count it would still speak
   * of an incorrect password and 5 remaining attempts.
   */
  getErrorMessage() {
    const { attemptsRemaining } = this.attributes;
    if (attemptsRemaining === 0) {
      return markup(
        'Access locked. Too many failed attempts to log in.<br><span class="localAccessLocked">How to regain access</span>',
      );
    }
    if (attemptsRemaining === 1) {
      return markup(
        "You previously entered an incorrect password. Access will be locked to protect you if the next attempt is incorrect.",
      );
    }
    return markup("You previously entered an incorrect password. Remaining attempts: {attemptsRemaining}", {
      attemptsRemaining,
    });
  }
}

export const getAdminPasswordAuthStatus = create(AdminPasswordAuthStatusModel);
