// Counts how often a benchmark allocates memory. Include this file in a single source file of each program,
// since it defines `new` and `delete`.
#pragma once

#include <benchmark/benchmark.h>

#include <cstdlib>
#include <new>

inline size_t allocations = 0;

// Not inline: if the compiler saw only one of `new` and `delete`, it would warn that they don't match.
[[gnu::noinline]] void* operator new(size_t size) {
    ++allocations;
    if (void* memory = std::malloc(size ? size : 1)) return memory;
    throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept { std::free(memory); }

// Reports the allocations per frame, which is one iteration. `before`: the value of `allocations` before the
// first one.
inline void reportAllocations(benchmark::State& state, size_t before) {
    state.counters["allocations a frame"] = double(allocations - before) / double(state.iterations());
}
