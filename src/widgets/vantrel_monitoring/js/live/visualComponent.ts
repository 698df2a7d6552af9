/** The drawing surface in its own units. It is stretched to the width of the screen. */
export const waveWidth = 360;
export const waveHeight = 170;

/** Radians of phase per unit of width */
const length = 0.05;
/** Milliseconds that must pass between two redraws: every second frame at 60 Hz. */
const ANIMATION_TIME = 20;
const glideTime = 500;
const fadeTime = 500;

/** Every second unit is enough for a smooth line. `profile` is 0 at both edges and 1 in the middle. */
const points = Array.from({ length: waveWidth / 2 + 1 }, (_, index) => {
  const x = index * 2;
  return { x, profile: Math.sin((Math.PI * x) / waveWidth) ** 2 };
});

/** The path data of a wave with the peak `height`. Its crests move right as `phase` grows. */
function wavePath(height: number, phase: number): string {
  const line = points.map(({ x, profile }) => {
    const y = waveHeight / 2 + height * profile * Math.sin(length * x - phase);
    return `${x},${Math.round(y * 100) / 100}`;
  });
  return `M${line.join(" L")}`;
}

/** `element` fades by its class `active`; `path` gets the path data. */
export interface WaveElements {
  element: SVGElement;
  path: SVGElement;
}

interface Wave {
  /** The height glides `from` one value `to` another, beginning at `since`. */
  from: number;
  to: number;
  since: number;
  /** Radians per redraw */
  speed: number;
  phase: number;
  /** Set while the wave fades out */
  endsAt?: number | undefined;
}

/** Animates waves, all in one frame callback, which runs only while there is a wave. */
export class VisualComponent {
  readonly #waves = new Map<WaveElements, Wave>();
  readonly #reducedMotion = window.matchMedia?.("(prefers-reduced-motion: reduce)");
  #frame: number | undefined;
  #drawnAt = 0;

  /** Fades a wave in, or lets a running one glide to the new height. */
  updatePath(elements: WaveElements, height: number, speed: number): void {
    const now = performance.now();
    const wave = this.#waves.get(elements) ?? { from: height, to: height, since: now, speed, phase: 0 };
    if (wave.to !== height) Object.assign(wave, { from: heightAt(wave, now), to: height, since: now });
    this.#waves.set(elements, Object.assign(wave, { speed, endsAt: undefined }));
    this.#frame ??= requestAnimationFrame(this.#draw);
    elements.element.classList.add("active");
  }

  /** The wave keeps moving while it fades out. */
  stopPath(elements: WaveElements): void {
    elements.element.classList.remove("active");
    const wave = this.#waves.get(elements);
    if (wave) wave.endsAt ??= performance.now() + fadeTime;
  }

  /** The waves stand still where they are, and stay visible. */
  stopAll(): void {
    if (this.#frame !== undefined) cancelAnimationFrame(this.#frame);
    this.#frame = undefined;
    this.#waves.clear();
  }

  readonly #draw = (time: number): void => {
    this.#frame = this.#waves.size > 0 ? requestAnimationFrame(this.#draw) : undefined;
    if (time - this.#drawnAt <= ANIMATION_TIME) return;
    this.#drawnAt = time;
    const now = performance.now();
    const isStill = this.#reducedMotion?.matches;
    for (const [elements, wave] of this.#waves) {
      elements.path.setAttribute("d", wavePath(isStill ? wave.to : heightAt(wave, now), wave.phase));
      if (!isStill) wave.phase += wave.speed;
      if (wave.endsAt !== undefined && now >= wave.endsAt) this.#waves.delete(elements);
    }
  };
}

const heightAt = ({ from, to, since }: Wave, now: number): number =>
  from + (to - from) * Math.min((now - since) / glideTime, 1);
