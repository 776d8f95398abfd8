// A closer look at a kind of soldiers: what he can, whom he likes to fight, and how he fares against each
// armour. The barracks show it, and the drill yard where he learns more.
//
//     <Canvas Name="CanvasInfo" X="20" Y="16" W="920" H="594" Style="base/soldier_page.xml"/>
//     <Canvas Name="CanvasPop" … Style="base/hint.xml"/>
#pragma once

#include <string>

#include "Classes/Logic/Town/SoldierKinds.h"

class BaseFrame;
class D_Canvas;
class D_Control;
class D_ListBox;
struct T_SoldierInfo;
struct T_SoldierLvlInfo;

class SoldierPage {
public:
    void attach(BaseFrame* frame);
    void setText();
    // With what the next level adds, if there is one to show. False for an unknown kind.
    bool show(int soldier, const T_SoldierLvlInfo* next = nullptr);
    void hide();
    void hideHint();
    void addRow(uint32_t name, const std::string& value);

private:
    void hint(D_Control* over, const std::string& text);

    BaseFrame* m_frame = nullptr;
    D_Canvas *m_page = nullptr, *m_hint = nullptr;
    D_ListBox* m_rows = nullptr;
    const T_SoldierInfo* m_kind = nullptr;  // the one that is shown
};
