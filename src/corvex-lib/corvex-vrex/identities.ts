import { usualTexts } from "../../vrex-js/exchange";
import { Failure } from "../../vrex-js/failure";

/** What is known of one address. Forgetting drops the record, so a late answer lands in one that nobody reads. */
interface Address {
  serialNumber?: string | undefined;
  check?: Promise<unknown> | undefined;
}

/** A check that a change of network has overtaken is repeated, up to this many checks in all. */
const mostChecks = 3;

/**
 * Which router answers at which local URL. Routers of one make share an address, so a secret may leave only after
 * the address has named the serial number that the secret belongs to, asked without credentials.
 */
export class RouterIdentities {
  readonly #addresses = new Map<string, Address>();
  #suspensions = 0;

  /** The phone may have changed networks. With a URL: only that address is in doubt. */
  forget(url?: string): void {
    if (url === undefined) this.#addresses.clear();
    else this.#addresses.delete(url);
  }

  /** For a time in which the phone may change networks unnoticed: every secret needs a new check. Returns its end. */
  suspend(): () => void {
    this.#suspensions++;
    this.forget();
    return () => {
      this.#suspensions--;
      this.forget();
    };
  }

  /** Call before a request without credentials leaves; the result takes the serial number of its answer. */
  recorder(url: string): (serialNumber: string) => void {
    const address = this.#at(url);
    return (serialNumber) => {
      address.serialNumber = serialNumber;
    };
  }

  /**
   * Resolves when the named router answers at the URL, and fails like a lost connection otherwise. `check` requests
   * the device information; concurrent callers share one such request.
   */
  async confirm(url: string, serialNumber: string | undefined, check: () => Promise<unknown>): Promise<void> {
    if (!serialNumber) throw notSent("the request names no router");
    for (let checks = 0; checks < mostChecks; checks++) {
      const address = this.#at(url);
      if (address.serialNumber === serialNumber && this.#suspensions === 0) return;
      if (!address.check) {
        address.serialNumber = undefined;
        address.check = check().finally(() => {
          address.check = undefined;
        });
      }
      await address.check;
      if (address !== this.#addresses.get(url)) continue;
      if (address.serialNumber === serialNumber) return;
      break;
    }
    throw notSent("the address has not confirmed its serial number");
  }

  #at(url: string): Address {
    const address = this.#addresses.get(url) ?? {};
    this.#addresses.set(url, address);
    return address;
  }
}

function notSent(reason: string): Failure {
  console.warn(`A request was not sent: ${reason}`);
  return new Failure("lost", { error: usualTexts.refused });
}
