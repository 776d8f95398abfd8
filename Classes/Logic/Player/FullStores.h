// There is no room for more of a resource: what the player is told, and what helps.
#pragma once

void sayResFull(int kind);
// Before a fight that brings home many coins at once.
void warnIfStoresFull();
