import type { Sockets } from './types';

export const sockets: Sockets = {
  open: (url, { onText, onClose }) =>
    new Promise((resolve, reject) => {
      const socket = new WebSocket(url);
      let isOpen = false;
      let closedLocally = false;
      socket.onopen = () => {
        isOpen = true;
        resolve({
          send(text) {
            if (socket.readyState === WebSocket.OPEN) socket.send(text);
          },
          close() {
            closedLocally = true;
            socket.close();
          },
        });
      };
      socket.onmessage = ({ data }) => {
        if (typeof data === 'string' && !closedLocally) onText(data);
      };
      // Errors carry no details and are always followed by a close.
      socket.onerror = () => {};
      socket.onclose = ({ code }) => {
        if (!isOpen) reject(new Error(`No connection to ${url}`));
        else if (!closedLocally) onClose(code);
      };
    }),
};
