// Marks an operation that nobody has built yet. `git grep NOT_BUILT` is the list of what is missing.
#pragma once

// One log line for each operation, however often it is called.
void notBuilt(const char* operation);

#define NOT_BUILT(operation) notBuilt(operation)
