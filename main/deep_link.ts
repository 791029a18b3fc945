export const DEEP_LINK_SCHEME = 'tavlon4-client';

let lvmi_token: string | undefined;

/** What the smart-home vendor's sign-in page has handed over; kept in memory only. */
export const get_lvmi_token = () => lvmi_token;

export function forget_lvmi_token() {
  lvmi_token = undefined;
}

export function read_deep_link(link: string) {
  if (!URL.canParse(link)) return console.error('This link cannot be read:', link);
  lvmi_token = new URL(link).searchParams.get('lvmi_token') ?? lvmi_token;
}
