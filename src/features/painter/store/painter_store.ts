import { useSyncExternalStore } from 'react';
import { combineReducers, legacy_createStore } from 'redux';
import { frame } from './frame_slice.ts';
import { notices } from './notice_slice.ts';
import { palette } from './palette_slice.ts';
import { paperSlice } from './paper_slice.ts';

/** Lasts as long as the page, so that tools and colours are as the user left them. */
export const painterStore = legacy_createStore(combineReducers({ frame, palette, paper: paperSlice, notices }));

export const { dispatch, getState } = painterStore;

/** `select` gives a part of the state, never a new object. */
export const usePainter = <T>(select: (state: ReturnType<typeof getState>) => T) =>
  useSyncExternalStore(painterStore.subscribe, () => select(getState()));
