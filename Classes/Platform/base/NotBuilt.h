// Marks an operation that nobody has built yet. `git grep NOT_BUILT` is the list of what is missing.
#pragma once

// One log line at the first call, then silence.
void notBuilt(const char* operation);

#define NOT_BUILT(operation)                       \
    do {                                           \
        static bool said = false;                  \
        if (!said) said = true, notBuilt(operation); \
    } while (false)
