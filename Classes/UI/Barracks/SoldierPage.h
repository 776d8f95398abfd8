// The page about a kind of soldier: his values, his favourite targets, and how strong he is against each
// armour. `BarracksFrame` and `TrainingFrame` show it.
//
//     <Canvas Name="CanvasInfo" X="20" Y="16" W="920" H="594" Style="base/soldier_page.xml"/>
//     <Canvas Name="CanvasPop" … Style="base/hint.xml"/>
#pragma once

#include <cstdint>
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
    void attach(BaseFrame* frame);  // for the frame's `_initUI`
    void setText();                 // for its `_setText`
    // Shows a kind of soldier, and what the level `next` adds if it isn't null. False for an unknown kind.
    bool show(int soldier, const T_SoldierLvlInfo* next = nullptr);
    void hide();
    void addRow(uint32_t name, const std::string& value);  // `name`: id of a text

private:
    void hint(D_Control* over, const std::string& text);
    void hideHint();
    void showNumbers(const T_SoldierLvlInfo& level, const T_SoldierLvlInfo* next);
    void showRatios();  // shows how well the soldier hits each class of armour

    BaseFrame* m_frame = nullptr;
    D_Canvas *m_page = nullptr, *m_hint = nullptr;
    D_ListBox* m_rows = nullptr;
    const T_SoldierInfo* m_kind = nullptr;  // the kind that is shown
};

// Both texts name what the player needs before he can train a kind: a level of another kind, as `missingFor`
// returns it. `lockedText` is short, for cards; `needsText` is a sentence.
std::string lockedText(const SoldierDepend& missing);
std::string needsText(const SoldierDepend& missing);
