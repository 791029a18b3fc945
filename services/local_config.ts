/** The client configuration for a browser on this machine, with every address of the maker's servers turned to `url`. */
export function local_config(text: string, url: string) {
  const { hostname, port, host } = new URL(url);
  const config = JSON.parse(
    text.replace(
      /(https|wss):\/\/[\w.-]+\.example(:\d+)?/g,
      (_all, scheme) => `${scheme === 'wss' ? 'ws' : 'http'}://${host}`,
    ),
  );
  // The address of the programming interface is put together from its host and its port.
  return { ...config, platform: 'tavlon4', api: { ...config.api, host: `http://${hostname}`, port } };
}
