import { create } from "../../runtime/create";
import { type Container, filled, isEqual } from "../../runtime/paths";
import { withEdits } from "./draft";
import { FormModel } from "./formModel";

/**
 * A model that can be edited in a draft. The draft is a second instance of the same class, so the model's own
 * listeners, rules and operations run on it. Its undo point is what it took from its source.
 */
export class DraftModel<Form extends object = Container> extends FormModel<Form> {
  source: this | undefined;
  /** The source's attributes at the last rebase */
  #followed: Form | undefined;

  draft(): this {
    const draft = create(this.constructor as { prototype: DraftModel<Form> }) as this;
    draft.source = this;
    draft.#reset();
    return draft;
  }

  /** Something was changed since the undo point, and not changed back. An emptied field may have been missing. */
  get hasEdits(): boolean {
    const { originalState, attributes } = this;
    return !isEqual(originalState, attributes) && !isEqual(filled(originalState), filled(attributes));
  }

  rebase(): void {
    const { source, originalState } = this;
    if (!source || source.attributes === this.#followed) return;
    if (isEqual(originalState, this.attributes)) {
      this.#reset();
      return;
    }
    const latest = this.forDraft(source.attributes);
    this.replaceAll(this.merge(originalState as Form, this.attributes, latest));
    this.originalState = latest;
    this.#followed = source.attributes;
  }

  override undo(): void {
    this.#reset();
    super.undo();
  }

  commit(edited: Form = this.attributes): void {
    const { source, originalState } = this;
    if (!source) return;
    // A sub-page hands its edits to a page, which has yet to write them.
    const taken = source.source ? edited : this.asWritten(edited);
    source.replaceAll(this.merge(originalState as Form, taken, source.attributes));
    source.takeDisabled(this);
    if (!source.source) source.preserveState();
    this.originalState = edited;
    this.#followed = undefined;
    this.rebase();
  }

  /** What a draft starts from, where that is not what the router holds. */
  protected forDraft(attributes: Form): Form {
    return attributes;
  }

  /** What the router holds after a write of the edits, where more follows from them. Only then is it taken over. */
  protected asWritten(edited: Form): Form {
    return edited;
  }

  /** Lays edits over a newer read. A model whose list is edited entry by entry adds that here. */
  protected merge(base: Form, edited: Form, latest: Form): Form {
    return withEdits(base, edited, latest);
  }

  #reset(): void {
    const { source } = this;
    if (!source) return;
    this.replaceAll(this.forDraft(source.attributes));
    this.takeDisabled(source);
    this.#followed = source.attributes;
    this.preserveState();
    this.clearChanged();
  }
}
