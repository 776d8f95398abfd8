// Installs the handlers of the messages that open, close and resume a connection.
#pragma once

void InstallConnection();

// Handles a connection that was closed, or on which the server doesn't answer any more. If the game server
// allows it, the session waits to be resumed, else a new login is necessary.
void RespConnectClose();
