// Whether a screen looks alike on a small and on a large phone: its picture beside one that was made at another
// size, both scaled to one width.
#pragma once

#include <string>
#include <vector>

#include "engine/render/Image.h"

class SizeComparison {
public:
    // Where the pictures of the other size lie. Empty: nothing is compared.
    explicit SizeComparison(std::string folder) : m_folder(std::move(folder)) {}

    void compare(const std::string& name, const engine::Image& picture);
    // Names the pairs that differ most. The number of those in which somebody would see it, and one more when
    // all of them differ a little, as they do when borders and corners don't grow.
    int report();

private:
    struct Pair {
        std::string name;
        int difference;  // parts of a hundred, in the square where it is largest
        int x, y;        // that square's middle, also of a hundred
        int everywhere;  // the whole picture's, parts of ten thousand
    };
    std::string m_folder;
    std::vector<Pair> m_pairs;
};
