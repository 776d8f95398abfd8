// Pages of small pictures, thirty to a page.
#pragma once

#include <string>

#include "engine/base/Ref.h"
#include "engine/render/Image.h"

// Returns a smaller copy of a picture, with three bytes a pixel.
engine::Image* shrunk(const engine::Image& picture, int width);

class Sheet {
public:
    // Pages become FOLDER/sheet_1.png, sheet_2.png, …
    explicit Sheet(std::string folder) : m_folder(std::move(folder)) {}
    ~Sheet() { finish(); }

    void add(const engine::Image& picture);
    void finish();
    int pages() const { return m_pages; }

private:
    static constexpr int Columns = 5, Rows = 6, Width = 400, Gap = 6;

    std::string m_folder;
    engine::Ptr<engine::Image> m_page;
    int m_count = 0, m_pages = 0;
};
