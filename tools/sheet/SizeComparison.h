// Compares pictures of two screen sizes, scaled to the same width, as a screen has to look alike on a small
// and on a large phone.
#pragma once

#include <string>
#include <vector>

#include "engine/render/Image.h"

class SizeComparison {
public:
    // The folder with the pictures of the other size. If it is empty, nothing is compared.
    explicit SizeComparison(std::string folder) : m_folder(std::move(folder)) {}

    void compare(const std::string& name, const engine::Image& picture);
    // Prints the pairs that differ most. Returns how many pairs differ visibly, plus 1 if most pairs differ a
    // little all over, as they do if borders and corners don't grow with the screen.
    int report();

private:
    struct Pair {
        std::string name;
        int difference;  // percent, in the square where it is largest
        int x, y;        // the middle of this square, in percent of the picture's size
        int everywhere;  // the difference of the whole picture, in 1/10000
    };
    std::string m_folder;
    std::vector<Pair> m_pairs;
};
