// Reads lists in attributes: "1,2,3;4,5,6" has two groups of three numbers.
#pragma once

#include <algorithm>
#include <array>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "Classes/Data/Row.h"

// What happens to groups that don't have exactly N numbers.
enum class Count {
    Exactly,     // such groups are left out
    AtLeast,     // the first N numbers of a longer group are used; a shorter one is left out
    UpToBroken,  // as `AtLeast`, but a shorter group ends the list
    Any,         // as `AtLeast`, but a shorter group is used, too: its missing numbers are 0
};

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
            // `parseNumber` stops at whatever separates the numbers, or at the zero that ends the string.
            if (count < N) {
                numbers[count] = int32_t(parseNumber(group.data() + at));
                if (numberIsMisread)
                    checkNumber("", std::string(group.substr(at, comma - at)), numbers[count]);
            }
            at = comma + 1;
        }
        if (!f(numbers, count)) return;
    }
}
}  // namespace detail

// Returns what `make` returns for the numbers of each group:
//     groups<2>(row.text("Reward"), Count::Exactly,
//               [](const auto& n) { return Reward{.item = n[0], .count = n[1]}; })
// Without `make`, returns the numbers themselves, as arrays. `between`: what separates the groups.
template <size_t N, class Make = std::identity>
auto groups(const char* list, Count rule, Make&& make = {}, char between = ';') {
    std::vector<std::decay_t<std::invoke_result_t<Make&, const std::array<int32_t, N>&>>> made;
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
    constexpr char noGroups = '\0';  // the whole list is one group
    const auto found = groups<N>(list, Count::Exactly, std::identity(), noGroups);
    return found.empty() ? std::array<int32_t, N>{} : found[0];
}
