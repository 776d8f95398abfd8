// The replies that open, close and resume a connection.
#pragma once

void InstallConnection();

// The connection has closed or gone silent: on a weak network it waits to be resumed, else it is given up.
void RespConnectClose();
