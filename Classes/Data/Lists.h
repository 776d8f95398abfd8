// Reads lists in attributes: "1,2,3;4,5,6" has two groups of three numbers.
#pragma once

#include <array>
#include <cstdint>
#include <string_view>
#include <vector>

#include "Classes/Data/Row.h"

// What happens to a group that has more or fewer than N numbers. Exactly: it is left out. AtLeast: of a
// longer group the first N are used, a shorter one is left out. UpToBroken: as AtLeast, but a shorter group
// ends the list. Any: missing numbers are 0.
enum class Count { Exactly, AtLeast, UpToBroken, Any };

namespace detail {
// Calls `f` for each group with its first N numbers and the count of its numbers, until `f` returns false.
template <size_t N, class F>
void eachGroup(std::string_view list, char between, F&& f) {
    while (!list.empty()) {
        size_t end = std::min(list.find(between), list.size());
        std::string_view group = list.substr(0, end);
        list.remove_prefix(std::min(end + 1, list.size()));
        std::array<int32_t, N> numbers{};
        size_t count = 0;
        for (size_t at = 0; !group.empty() && at <= group.size(); ++count) {
            size_t comma = std::min(group.find(',', at), group.size());
            // `parseNumber` stops at the comma, or at the zero that ends the string.
            if (count < N) numbers[count] = int32_t(parseNumber(group.data() + at));
            at = comma + 1;
        }
        if (!f(numbers, count)) return;
    }
}
}  // namespace detail

// Returns what `make` returns for each group: groups<3>(row.text("Reward"), Count::Exactly, [](auto& n) {
// return Reward{...}; })
template <size_t N, class Make>
auto groups(const char* list, Count rule, Make&& make, char between = ';') {
    std::vector<decltype(make(std::declval<const std::array<int32_t, N>&>()))> made;
    detail::eachGroup<N>(list, between, [&](const auto& numbers, size_t count) {
        if (count == N || rule == Count::Any || (rule != Count::Exactly && count > N))
            made.push_back(make(numbers));
        return count >= N || rule != Count::UpToBroken;
    });
    return made;
}

// Returns a list of single numbers. (CPublic::GetIntValue differs: it skips what isn't a number, and ends at
// an empty item.)
template <class T = int32_t>
std::vector<T> numbers(const char* list, char between = ',') {
    return groups<1>(
        list, Count::AtLeast, [](const auto& n) { return T(n[0]); }, between);
}

// Returns the numbers of a list that has exactly N of them; otherwise only zeros.
template <size_t N>
std::array<int32_t, N> exactly(const char* list) {
    auto found = groups<N>(
        list, Count::Exactly, [](const auto& n) { return n; }, '\0');
    return found.empty() ? std::array<int32_t, N>{} : found[0];
}
