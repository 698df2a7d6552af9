import type { Answer } from "../../corvex-lib/corvex-vrex/contract";
import { type Container, changedPaths, isEqual, readPath, withPath } from "../../runtime/paths";
import { tolerant } from "./requests";
import { VantrelModel } from "./vantrelModel";

/** A model whose edits can be laid over a newer read of the router. */
export class EditedModel<Form extends object = Container, Wire extends object = Form> extends VantrelModel<
  Form,
  Wire
> {
  /** Something was changed since the last read or save, and not changed back. */
  get hasEdits(): boolean {
    return !isEqual(this.originalState, this.attributes);
  }

  /** Notes what was changed since the last read, and gives what makes the same changes again. */
  noteEdits(): () => void {
    const edits = editsOf(this.originalState ?? {}, this.attributes);
    return () => {
      for (const [path, value] of edits) this.setAt(path, value);
    };
  }

  /** What is shown may come from an earlier run: then the changes go into what the router has now. */
  override save(...args: unknown[]): Promise<Answer> {
    const write = () => super.save(...(args as [null]));
    return this.isRead ? write() : tolerant(this.readAgain().then(write));
  }

  protected async readAgain(): Promise<void> {
    const repeat = this.noteEdits();
    this.deleteCache();
    await this.fetch();
    repeat();
  }

  /** Takes a copy of other settings that the rules look at. That is no change of the model. */
  protected keepCopy(name: keyof Form & string, copy: object): void {
    if (isEqual(this.attributes[name], copy)) return;
    const { isUntouched, originalState } = this;
    this.attributes = withPath(this.attributes, name, copy);
    this.originalState = isUntouched ? this.attributes : originalState && withPath(originalState, name, copy);
  }
}

/** Each changed value with its path. Values that went away are not told. */
function editsOf(before: object, now: object): [path: string, value: unknown][] {
  const paths = changedPaths(before, now);
  const isLeaf = (path: string) => !paths.some((other) => other.startsWith(`${path}.`));
  return paths
    .filter(isLeaf)
    .map((path): [string, unknown] => [path, readPath(now, path)])
    .filter(([, value]) => value !== undefined);
}
