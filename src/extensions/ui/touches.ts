/** Small help with fields and taps. */

const rippleTime = 300;

/** A ripple where the finger touched; then the callback. */
export function clickExpandedAnimation(event: MouseEvent, element: HTMLElement, callback?: () => void): void {
  const { left, top } = element.getBoundingClientRect();
  const ripple = document.createElement("span");
  ripple.className = "touch";
  ripple.style.left = `${event.clientX - left}px`;
  ripple.style.top = `${event.clientY - top}px`;
  element.append(ripple);
  setTimeout(() => {
    ripple.remove();
    callback?.();
  }, rippleTime);
}

/** The toggle inside the container shows the typed password and hides it again. */
export function viewPassword(container: HTMLElement): void {
  const field = container.querySelector("input");
  const toggle = container.querySelector("button");
  toggle?.addEventListener("click", () => {
    const isShown = toggle.classList.toggle("disable");
    toggle.setAttribute("aria-pressed", String(isShown));
    if (field) field.type = isShown ? "text" : "password";
  });
}

/** The text areas grow with their text. */
export function dynamicHeight(areas: Iterable<HTMLTextAreaElement>): void {
  for (const area of areas) {
    const fit = () => {
      area.style.height = "auto";
      area.style.height = `${area.scrollHeight}px`;
    };
    area.addEventListener("focus", fit);
    area.addEventListener("input", fit);
    fit();
  }
}
