// Tells the player that his stores can't hold more of a resource, and what he can do.
#pragma once

void sayResFull(int kind);  // `kind`: a `Resource::Kind`
// Warns the player before a fight that can bring many coins, if his stores of coins are more than half full.
void warnIfStoresFull();
