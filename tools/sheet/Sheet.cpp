#include "tools/sheet/Sheet.h"

#include <algorithm>

using namespace engine;

Image* shrunk(const Image& picture, int width) {
    const int height = width * picture.getHeight() / picture.getWidth();
    Image* small = Image::create(width, height, 3);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const int x0 = x * picture.getWidth() / width, x1 = (x + 1) * picture.getWidth() / width;
            const int y0 = y * picture.getHeight() / height, y1 = (y + 1) * picture.getHeight() / height;
            int sum[3] = {}, count = 0;
            for (int v = y0; v < std::max(y1, y0 + 1); ++v)
                for (int u = x0; u < std::max(x1, x0 + 1); ++u, ++count)
                    for (int c = 0; c < 3; ++c)
                        sum[c] +=
                            picture.pixels()[size_t(v) * picture.rowBytes() +
                                             size_t(u) * size_t(picture.getBytesPerPixel()) + size_t(c)];
            for (int c = 0; c < 3; ++c)
                small->pixels()[size_t(y) * small->rowBytes() + size_t(x) * 3 + size_t(c)] =
                    uint8_t(sum[c] / count);
        }
    return small;
}

void Sheet::add(const Image& picture) {
    const Image* small = shrunk(picture, Width);
    const int height = small->getHeight();
    if (!m_page) m_page = Image::create(Columns * (Width + Gap), Rows * (height + Gap), 3);
    const int left = m_count % Columns * (Width + Gap), top = m_count / Columns * (height + Gap);
    for (int y = 0; y < height; ++y)
        std::copy_n(small->pixels() + size_t(y) * small->rowBytes(), small->rowBytes(),
                    m_page->pixels() + size_t(top + y) * m_page->rowBytes() + size_t(left) * 3);
    if (++m_count == Columns * Rows) finish();
}

void Sheet::finish() {
    if (!m_count) return;
    m_page->savePng(m_folder + "/sheet_" + std::to_string(++m_pages) + ".png");
    m_page = nullptr;
    m_count = 0;
}
