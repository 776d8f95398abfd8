#include "tools/sheet/SizeComparison.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>

#include "engine/files/Files.h"
#include "tools/sheet/Sheet.h"

using namespace engine;

namespace {

constexpr int Width = 320, Square = 20;  // pixels: a square is as large as a small button
constexpr int Seen = 15;                 // smaller differences are edges of letters, or animations
constexpr size_t Named = 8;
constexpr int Usual = 55;  // in 1/10000: letters and people in the town differ by 35, thin borders by 75

}  // namespace

void SizeComparison::compare(const std::string& name, const Image& picture) {
    if (m_folder.empty() || name.starts_with("Chat")) return;  // the chat changes meanwhile
    const auto bytes = readPath(m_folder + "/" + name + ".png");
    const Image* other = bytes ? Image::create(*bytes) : nullptr;
    if (!other) return;
    const Ptr<Image> here(shrunk(picture, Width)), there(shrunk(*other, Width));
    const int height = std::min(here->getHeight(), there->getHeight());
    int all = 0;
    for (size_t at = 0; at < size_t(height) * here->rowBytes(); ++at)
        all += std::abs(here->pixels()[at] - there->pixels()[at]);
    const int everywhere = int(int64_t(all) * 10'000 / (Width * height * 3 * 255));
    Pair pair{name, 0, 0, 0, everywhere};
    for (int top = 0; top + Square <= height; top += Square / 2)
        for (int left = 0; left + Square <= Width; left += Square / 2) {
            int sum = 0;
            for (int y = top; y < top + Square; ++y)
                for (int x = left * 3; x < (left + Square) * 3; ++x) {
                    const size_t at = size_t(y) * here->rowBytes() + size_t(x);
                    sum += std::abs(here->pixels()[at] - there->pixels()[at]);
                }
            const int difference = sum * 100 / (Square * Square * 3 * 255);
            if (difference > pair.difference)
                pair = {name, difference, (left + Square / 2) * 100 / Width,
                        (top + Square / 2) * 100 / height, everywhere};
        }
    m_pairs.push_back(pair);
}

int SizeComparison::report() {
    std::ranges::stable_sort(m_pairs, std::greater(), &Pair::difference);
    for (size_t i = 0; i < std::min(m_pairs.size(), Named); ++i)
        std::printf("%s: differs by %d %% from the other size, %d %% from the left and %d %% from above\n",
                    m_pairs[i].name.c_str(), m_pairs[i].difference, m_pairs[i].x, m_pairs[i].y);
    const auto seen = std::ranges::count_if(m_pairs, [](const Pair& pair) { return pair.difference > Seen; });
    if (m_pairs.empty()) return 0;
    const auto middle = m_pairs.begin() + int64_t(m_pairs.size() / 2);
    std::ranges::nth_element(m_pairs, middle, {}, &Pair::everywhere);
    std::printf("all over, most differ by %.2f %%\n", middle->everywhere / 100.0);
    return int(seen) + (middle->everywhere > Usual);
}
