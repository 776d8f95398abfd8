// Lists inside one attribute: "1,2,3;4,5,6".
#pragma once

#include <array>
#include <cstdint>
#include <string_view>
#include <vector>

#include "Classes/Data/Row.h"

// What becomes of a group with another count of numbers than asked for. Exactly: it is left out. AtLeast: of
// a longer one the first numbers are read. UpToBroken: like AtLeast, but a shorter one ends the list. Any:
// what a shorter one lacks is 0.
enum class Count { Exactly, AtLeast, UpToBroken, Any };

namespace detail {
// Calls back with each group's first numbers and how many it has, as long as that answers true.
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
            // The list ends in a zero at the latest, and numbers end at the comma.
            if (count < N) numbers[count] = int32_t(parseNumber(group.data() + at));
            at = comma + 1;
        }
        if (!f(numbers, count)) return;
    }
}
}  // namespace detail

// Makes one T of each group: groups<3>(row.text("Reward"), Count::Exactly, [](auto& n) { return Reward{...};
// })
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

// A plain list of numbers. (CPublic::GetIntValue passes over what is no number, and ends at an empty item.)
template <class T = int32_t>
std::vector<T> numbers(const char* list, char between = ',') {
    return groups<1>(
        list, Count::AtLeast, [](const auto& n) { return T(n[0]); }, between);
}

// The items of a list that has exactly so many; otherwise all 0.
template <size_t N>
std::array<int32_t, N> exactly(const char* list) {
    auto found = groups<N>(
        list, Count::Exactly, [](const auto& n) { return n; }, '\0');
    return found.empty() ? std::array<int32_t, N>{} : found[0];
}
