// Installs the handlers of the messages that open, close and resume a connection.
#pragma once

void InstallConnection();

// Called when the connection is closed, or the server doesn't answer any more. If the server has allowed it,
// the connection waits to be resumed, else a new login is necessary.
void RespConnectClose();
