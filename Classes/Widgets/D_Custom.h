// A canvas built from a layout file of its own, and the base of the item slots.
#pragma once

#include "Classes/Widgets/D_Canvas.h"

class D_Custom : public D_Canvas {
public:
    D_Custom(float width, float height, std::string file)
        : D_Canvas(width, height, CtrlCustom), m_file(std::move(file)) {}

    const std::string& GetFile() const { return m_file; }
    D_Control* Clone() override;

private:
    std::string m_file;
};
