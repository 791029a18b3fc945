import { type HostData, PAGE_PATH } from '#phone_protocol';

/**
 * What the QR code holds. The controller server delivers the page itself: no HTTPS page could talk to it. Many scanners
 * take an address with a blank or a Chinese character in it for a mere text.
 */
export function pairing_url({ ip, port, wifi }: HostData, time: number) {
  const network = wifi.split('&').join('%$@*').split('?').join('%@$*');
  return `http://${ip}:${port}${PAGE_PATH}?ip=${ip}&port=${port}&t=${time}&wifi=${encodeURIComponent(network)}`;
}
