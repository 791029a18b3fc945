/** The page that makes a phone a gamepad. The controller server delivers it, and it connects back to that server. */
import { io } from 'socket.io-client';
import { EClientType, EMobile, ESocketEvents, type READINGS, type Reading } from '#phone_protocol';
import { watch_button, watch_rocker, watch_swipes } from './controls.ts';
import { type Texts, texts } from './texts.ts';

const VIBRATION_MS = 200;
const BUTTON_EVENTS = {
  down: ESocketEvents.FUNC_BTN_DOWN,
  up: ESocketEvents.FUNC_BTN_UP,
  click: ESocketEvents.FUNC_BTN_CLICK,
};

const element = (id: string) => document.getElementById(id) as HTMLElement;

const socket = io({
  query: { type: EClientType.MOBILE },
  transports: ['websocket'],
  autoConnect: false,
  reconnection: false,
});

function show_message(message: keyof Texts) {
  element('message').textContent = texts[message];
  element('welcome').hidden = false;
  element('pad').hidden = true;
}

function show_pad({ device }: { device: EMobile }) {
  element('pad').dataset.device = device;
  element('player').textContent = device === EMobile.MOBILE1 ? '1P' : '2P';
  element('welcome').hidden = true;
  element('pad').hidden = false;
}

// What is sent without a connection would wait for the next one, and then surprise the game.
const send = (event: string, value: unknown) => socket.connected && socket.emit(event, { value });

function stream(event: keyof typeof READINGS, value: Reading['value']) {
  if (socket.connected) socket.emit(event, { value, is_streamed: true } satisfies Reading);
}

const rocker = watch_rocker(element('rocker'), element('knob'), () => stream('rocker', rocker));
watch_swipes(element('swipe'), (direction) => send(ESocketEvents.SLIDE, direction));
for (const button of element('buttons').querySelectorAll('button')) {
  watch_button(button, (event) => send(BUTTON_EVENTS[event], button.value));
}

socket.on(ESocketEvents.CONNECT_SUCCESS, show_pad);
socket.on(ESocketEvents.CONNECT_ERROR, () => show_message('unreachable'));
socket.on('disconnect', () => show_message('disconnected'));
socket.on(ESocketEvents.FORCE_DISCONNECT, ({ type }: { type: string }) => {
  socket.disconnect();
  if (type === 'room_full') show_message('room_full');
});
socket.on(ESocketEvents.GET_ROCKER, () => stream('rocker', rocker));
// Browsers keep the motion sensors from pages without HTTPS. The empty answer spares the script its wait.
socket.on(ESocketEvents.GET_SLOPE_VALUE, () => stream('slope_value', {}));
socket.on(ESocketEvents.VIBRATE, () => {
  // Not every phone lets a page vibrate, so the pad shakes too.
  navigator.vibrate?.(VIBRATION_MS);
  element('pad').animate({ translate: ['-3px', '3px', '0'] }, { duration: VIBRATION_MS / 4, iterations: 4 });
});

element('go').addEventListener('click', () => {
  show_message('connecting');
  socket.connect();
});
addEventListener('contextmenu', (event) => event.preventDefault());

document.documentElement.lang = navigator.language;
element('swipe').textContent = texts.swipe;
show_message('welcome');
