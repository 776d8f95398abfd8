#include "Classes/Data/Goods.h"

#include <string>

#include "Classes/Data/Row.h"

Goods Goods::of16(const std::array<int32_t, 3>& numbers) {
    const auto cut = [](int32_t number) {
        const auto kept = uint16_t(number);
        if (numberIsMisread) checkNumber("", std::to_string(number), kept);
        return kept;
    };
    return {.type = cut(numbers[0]), .id = cut(numbers[1]), .amount = cut(numbers[2])};
}
