// The box of a layout editor: every group of equal buildings with its figure, how many there are, and their
// level. The chosen one stands out.
#pragma once

#include <functional>

class BaseFrame;
class BuildingStore;
class D_Canvas;
class D_ListBox;
struct BuildingNode;

class StoreBox {
public:
    // Its cells hold an ItemCanvas with ImgSoldier, LabelNum and LvNum.
    void attach(BaseFrame* frame, D_ListBox* list, std::function<void(int key)> choose);
    void show(const BuildingStore& store);

private:
    void fill(D_Canvas* cell, const BuildingNode& group, bool isChosen);

    BaseFrame* m_frame = nullptr;
    D_ListBox* m_list = nullptr;
    std::function<void(int)> m_choose;
};
