// Checks tables whose rows are found by their number.
#pragma once

#include <cstddef>

// Whether there is a row for each number from `first` to `last`, in their order.
template <class Row, size_t N, class Number>
constexpr bool hasRowForEach(const Row (&rows)[N], Number Row::*number, int first, int last) {
    for (size_t i = 0; i < N; ++i)
        if (rows[i].*number != first + int(i)) return false;
    return first + int(N) == last + 1;
}
