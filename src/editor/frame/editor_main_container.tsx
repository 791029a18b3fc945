import { useEffect } from 'react';
import { embed_api } from '#app/embed/embed_api.ts';
import { init_analytics } from '#app/reports/analytics.ts';
import { remove_boot_loader } from '#app/start/boot_loader.ts';
import { route_startup_project } from '#app/start/startup_routing.ts';
import { get_iframe_platform, is_in_iframe } from '#app/url/url_params.ts';

/** The editor's main window. Its columns are not there yet. */
export function EditorMainContainer({ set_language }: { set_language: (code: string) => Promise<void> }) {
  useEffect(() => {
    init_analytics();
    if (is_in_iframe() && get_iframe_platform()) void embed_api.is_ready(set_language);
    else route_startup_project();
    remove_boot_loader();
  }, [set_language]);
  return <main id="tavlon_main_container" />;
}
