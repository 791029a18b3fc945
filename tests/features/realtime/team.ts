import type { TestServices } from '../../../services/testing.ts';

export type User = ReturnType<TestServices['add_user']>;

export const MEMBERS = '/coll/tavlon/collaborator';

export const accept_invite = (user: User, invite_code: string) =>
  user.request('POST', `${MEMBERS}/code/add-collaborator`, { invite_code });

/** A co-edited work with this project as its saved copy, its author and its collaborators. */
export async function make_team(services: TestServices, project: object, collaborators: number) {
  const author = services.add_user();
  const work_id = await author.save_work({ work_url: await author.upload(JSON.stringify(project)) });
  await author.request('POST', `/coll/tavlon/${work_id}`);
  const invite_code: string = (await (await author.request('GET', `${MEMBERS}/code/${work_id}`)).json()).data
    .invite_code;
  const friends = Array.from({ length: collaborators }, () => services.add_user());
  for (const friend of friends) await accept_invite(friend, invite_code);
  return { work_id, invite_code, author, friends };
}
