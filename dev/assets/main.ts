import '#start/store.ts';
import { get_resource_manager, type ResourceManager } from '#assets/resources/resource_manager.ts';

declare global {
  interface Window {
    /** For trying the resources by hand and in tests. */
    resource_manager: ResourceManager;
  }
}

window.resource_manager = get_resource_manager();
