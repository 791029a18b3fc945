import { parse_url_params } from '#app/url/url_params.ts';

/** `upload_url` takes the place of the region's upload host. */
export type Bucket = { name: string; provider: string; region: string; upload_url?: string };
type AddressByLanguage = { en: string; tw: string; zh: string; fr: string };

const ACCOUNT_ENVS = ['development', 'test', 'staging', 'production'] as const;
export type AccountEnv = (typeof ACCOUNT_ENVS)[number];

export const is_account_env = (name: string): name is AccountEnv => ACCOUNT_ENVS.includes(name as AccountEnv);

type AccountConfig = {
  /** The origins of each environment. */
  environments: Record<AccountEnv, { api: string; open_service: string; community: string }>;
  oversea_gateway: string;
  cookie_domain: string;
  /** The site of the WeChat and QQ sign-in pages, which are offered only with both app ids. */
  third_party_login_prefix: string;
  wechat_app_id: string;
  qq_app_id: string;
  /** `scripts` holds a URL for each captcha vendor in use; the page's content-security policy must allow it, too. */
  captcha: { scripts: Record<string, string>; aliyun_app_key: string; shumei_organization: string };
};

/** "client_config.json" beside the page: what differs from one deployment to the next. */
export type ClientConfig = {
  /** Names the UI configuration variant. */
  platform: string;
  blockly: { media_path: string };
  /** The local copy of the content-delivery files. */
  tv_path: string;
  env: string;
  api_env: string;
  account: AccountConfig;
  /** Set by the local services: they send no text messages, and have no community, phone player or packager. */
  uses_local_services?: boolean;
  /** Set by the local services when they have found their database damaged at their start. */
  damaged_file?: string;
  community: string;
  /** Ships as the text "false": ask `is_debug_on`. */
  debug?: string | boolean;
  velmora_data: { url: string; route: { tavlon: string; sysinfo: string } };
  /** Answers the public IP address of who asks, as plain text. */
  ip_lookup: string;
  /** The project of the error-tracking service; empty for none. */
  error_tracking_dsn: string;
  iframe_white_list: string[];
  sample_project: { pid: string };
  tavlon4: string;
  player: string;
  cdn_buckets: { static: Bucket[]; ocean: Bucket[] };
  domain: string;
  orlin: string;
  help_book: AddressByLanguage;
  feedback: string;
  /** The pages and the sample project that the dialogs about the program lead to. */
  about_links: Record<
    'past_features' | 'blocks' | 'editing' | 'painter' | 'look' | 'release' | 'sample' | 'webgl',
    string
  >;
  /** The socket of the program that owns the serial ports. */
  hardware_assistant: string;
  /** The folder of its installers and of the USB drivers. */
  hardware_downloads: string;
  hardware_editor: string;
  cdn_path: string;
  creation_cdn_path: string;
  bk_creation_cdn_path: string;
  local_path: string;
  resources: { default_preview: string };
  bundler: { cdn_path: string; version: string; xp: string; win32: string };
  tavlon: string;
  open_service_api: string;
  convert_to_exe_api: string;
  cloud_storage_api: string;
  coll_api: string;
  wss_cloud_storage_api: string;
  wss_coll_api: string;
  /** The socket of the program that opens ports for the editor in a browser. */
  link_service: string;
  /** The smart-home vendor's OAuth page. */
  lvmi_authorization: string;
  lvmi_service_host: string;
  lvmi_appid: string;
  /** `port` is empty where the hosts need none: ask `get_api_origin`. */
  api: { host_community: string; host: string; port: string; pid: string };
  creation_api: string;
  eduzone_api: string;
  /** The kind of document that this editor saves and opens. */
  type: number;
};

let config: ClientConfig | undefined;
let on_ready: (() => void) | undefined;

/** Calls back once the configuration is there. A later callback replaces an earlier one that still waits. */
export function on_client_config_ready(callback: () => void) {
  if (config) callback();
  else on_ready = callback;
}

function store_config(loaded: ClientConfig) {
  config = loaded;
  on_ready?.();
  on_ready = undefined;
}

/** Takes the configuration given, else the file beside the page. It never changes afterwards. */
export async function load_client_config(given?: ClientConfig) {
  if (config) return;
  parse_url_params();
  if (given) return store_config(given);
  const response = await fetch('./client_config.json', { credentials: 'include' });
  if (!response.ok) throw new Error(`client_config.json: ${response.status}`);
  const loaded: ClientConfig = await response.json();
  // A misspelt name would send a test deployment's users to the production accounts.
  if (!is_account_env(loaded.api_env))
    throw new Error(`client_config.json names an unknown api_env: ${loaded.api_env}`);
  store_config(loaded);
}

export function get_client_config(): ClientConfig {
  if (!config) {
    throw new Error(
      [
        'Tried to get config before it was loaded. This should never happen.',
        'Read the config inside the function that needs it, not while its module loads.',
        'Be aware that the config is not accessible from within the MC Runtime.',
      ].join('\n'),
    );
  }
  return config;
}

export function get_api_origin(host: 'host' | 'host_community' = 'host') {
  const { api } = get_client_config();
  return api.port ? `${api[host]}:${api.port}` : api[host];
}

export const is_debug_on = () => String(get_client_config().debug) === 'true';
