/** Fetches a JSON file. Unlike `http_request` it tells the user nothing: every failure rejects. */
export async function fetch_json(url: string, options?: RequestInit): Promise<unknown> {
  const response = await fetch(url, options);
  if (!response.ok) throw new Error(`${url} answers with ${response.status}.`);
  return response.json();
}
