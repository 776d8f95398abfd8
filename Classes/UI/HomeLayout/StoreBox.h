// The box of a layout editor: shows each group of equal buildings with its picture, number and level. The
// chosen one is raised.
#pragma once

#include <functional>

class BaseFrame;
class BuildingStore;
class D_Canvas;
class D_ListBox;
struct BuildingNode;

class StoreBox {
public:
    // The list's cells have an ItemCanvas with ImgSoldier, LabelNum and LvNum. `choose` is called when the
    // player taps a group, with its key, or with 0 if it is chosen already.
    void attach(BaseFrame* frame, D_ListBox* list, std::function<void(int key)> choose);
    void show(const BuildingStore& store);

private:
    void fill(D_Canvas* cell, const BuildingNode& group, bool isChosen);

    BaseFrame* m_frame = nullptr;
    D_ListBox* m_list = nullptr;
    std::function<void(int key)> m_choose;
};
