import { type Reading, WAVE_HEIGHTS, WAVE_SPEEDS } from "./reading";
import { VisualComponent, type WaveElements, waveHeight, waveWidth } from "./visualComponent";

/** Fainter copies of each wave, by their share of its height, give it depth at no cost in script. */
const echoes = [0.72, 0.44, -0.3];

/** The waves of the live view. They are drawn outside the screen's template, which takes `el` as a value. */
export class LiveChart {
  readonly el = svgElement("svg", {
    viewBox: `0 0 ${waveWidth} ${waveHeight}`,
    preserveAspectRatio: "none",
    "aria-hidden": "true",
  });
  readonly #renderer = new VisualComponent();
  readonly #waves = new Map<string, WaveElements>();

  /** Draws these waves, and fades out all others. */
  show(waves: Reading["waves"]): void {
    for (const [id, elements] of this.#waves) {
      if (!waves.some((wave) => wave.id === id)) this.#renderer.stopPath(elements);
    }
    for (const { id, level, color } of waves) {
      const elements = this.#waves.get(id) ?? this.#add(id);
      elements.element.setAttribute("color", `#${color}`);
      this.#renderer.updatePath(elements, WAVE_HEIGHTS[level] ?? 0, WAVE_SPEEDS[level] ?? 0);
    }
  }

  freeze(): void {
    this.#renderer.stopAll();
  }

  clear(): void {
    this.freeze();
    this.show([]);
  }

  #add(id: string): WaveElements {
    const element = svgElement("g", { class: "wave" });
    const path = svgElement("path", { id: `live-chart-${id}` });
    const copies = echoes.map((share) =>
      svgElement("use", {
        href: `#${path.id}`,
        transform: `matrix(1 0 0 ${share} 0 ${((1 - share) * waveHeight) / 2})`,
      }),
    );
    element.append(...copies, path);
    this.el.append(element);
    const elements = { element, path };
    this.#waves.set(id, elements);
    return elements;
  }
}

function svgElement(name: string, attributes: Record<string, string>): SVGElement {
  const element = document.createElementNS("http://www.w3.org/2000/svg", name);
  for (const [key, value] of Object.entries(attributes)) element.setAttribute(key, value);
  return element;
}
