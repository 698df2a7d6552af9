/** A service that a device announces on the phone's network. */
export interface AnnouncedService {
  /** The instance's name. A second device of the same name gets a number: "master (2)". */
  name: string;
  /** "_http._tcp." */
  type: string;
  ipv4Addresses: string[];
  [field: string]: unknown;
}

export interface ServiceEvent {
  /** An added service may still lack its address; a resolved one has it. */
  action: "added" | "resolved" | "removed";
  service: AnnouncedService;
}

/** Hears what the devices on the phone's network announce over mDNS. Nothing here ever rejects. */
export interface ServiceDiscoveryPlugin {
  /** To be called before the first watch on a network: the plugin forgets the one before. */
  reInit(): Promise<void>;
  unwatch(type: string, domain: string): Promise<void>;
}
