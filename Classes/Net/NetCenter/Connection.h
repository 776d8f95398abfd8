// The replies that open, close and resume a connection.
#pragma once

void InstallConnection();
