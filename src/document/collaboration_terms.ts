/** What a co-editor can be on: the key of their `CollUserState` that names the element. */
export const CollElementType = {
  Entity: 'current_entity',
  Scene: 'current_scene',
  Style: 'editing_style',
  Audio: 'current_audio',
  Midi: 'current_midi',
  Video: 'current_video',
  Variable: 'current_variable',
  PropertiesPanel: 'current_properties_panel',
  StageActor: 'current_stage_actor',
  Workspace: 'current_workspace',
} as const;
export type CollElementType = (typeof CollElementType)[keyof typeof CollElementType];

/** Who may change the scripts of an entity now; others have to wait. */
export const LockState = { MySelf: 'my_self', OtherUser: 'other_user', NoUser: 'no_user' } as const;
export type LockState = (typeof LockState)[keyof typeof LockState];
