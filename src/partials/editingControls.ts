import { html } from "lit-html";
import { t } from "../runtime/text/translate";
import type { HeaderOptions } from "./header";

/**
 * The header of a screen that can be edited: at rest a dimmed Save beside the back arrow, with changes
 * Cancel and Save.
 */
export const editingControls = (isEditing: boolean, save = t("Save")): Partial<HeaderOptions> => ({
  ...(isEditing ? { start: html`<button class="cancel">${t("Cancel")}</button>` } : {}),
  action: html`<button class="save" ?disabled=${!isEditing}>${save}</button>`,
});
