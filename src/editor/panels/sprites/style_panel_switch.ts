import { createContext } from 'react';

/** Lets the cards open and close the style panel, and show that it belongs to them. */
export const StylePanelSwitch = createContext({ is_open: false, open() {}, close() {} });
