import { PageBaseView } from "../extensions/views/pageBaseView";
import type { EventTable } from "../runtime/mvc/gestures";
import { type Step, stepLayout } from "./stepLayout";

/** The marked words of a text are written as bare elements; this makes them buttons for keyboards and screen readers. */
export function makeLinksTappable(screen: HTMLElement): void {
  for (const words of screen.querySelectorAll<HTMLElement>("[data-link] > a, [data-link] > span")) {
    words.setAttribute("role", "button");
    words.tabIndex = 0;
  }
}

/** Answers the words that `linked` has marked. */
export const linkEvents = <Name extends string>(send: (event: Name) => void): EventTable => ({
  "tap [data-link] > [role=button]": (_, { parentElement }) => send(parentElement?.dataset["link"] as Name),
  "keydown [role=button]": (event, element) => {
    if ((event as KeyboardEvent).key === "Enter") element.click();
  },
});

/** A step that no machine drives: it answers its own controls. */
export abstract class StepPage<
  Event extends string = never,
  Options extends object = object,
> extends PageBaseView<Options> {
  override restart = true;
  abstract readonly answers: Readonly<Record<Event, () => unknown>>;

  override events: EventTable = {
    "tap [data-event]": (_, { dataset }) => this.answers[dataset["event"] as Event](),
    ...linkEvents<Event>((event) => this.answers[event]()),
  };

  abstract step(): Step<Event>;

  override template(): unknown {
    return stepLayout({ leave: "back", ...this.step() }, this.banners());
  }

  override render(): void {
    super.render();
    makeLinksTappable(this.el);
  }
}
