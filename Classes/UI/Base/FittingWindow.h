// Makes a window lower if its list has fewer rows than fit into the layout.
#pragma once

#include <string>
#include <vector>

#include "Classes/UI/Base/UpperPart.h"

class D_ListBox;
class D_Frame;

class FittingWindow {
public:
    // `main`: the canvas below the title. `atLowerEdge`: the controls in it that stay at its lower edge.
    void attach(D_Frame* layout, const std::string& main, const std::vector<std::string>& atLowerEdge,
                const D_ListBox* list);
    void fit();  // call it whenever the list has been built

private:
    D_Frame* m_layout = nullptr;
    const D_ListBox* m_list = nullptr;
    UpperPart m_aroundMain, m_inMain;
    int m_height = 0;  // the window's height in the layout
};
