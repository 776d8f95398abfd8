// The window of the Spell Kitchen, where the player cooks spells: the bottles with the spells for the next
// battle, the recipes, and a page for each spell, where it can be refined to a higher level.
#pragma once

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"

class Building;
class D_ListBox;
struct T_BuildLvlInfo;
struct T_MagicInfo;
struct T_MagicLvlInfo;

class PropRoomFrame : public FormBase, public Refreshable {
public:
    PropRoomFrame() : FormBase("PropRoom.xml") {}
    static PropRoomFrame* Instance() { return single<PropRoomFrame>(); }

    void Show() override;  // if the player has no kitchen, shows why
    void ShowFor(const ScreenTarget&) override { Show(); }
    void Refresh() override;
    void Update();  // shows how long the refining still takes, and what it costs to finish it now
    // Offers to buy again the spells that were used last, as many as there are free bottles. If there is
    // nothing to buy, shows why and returns false.
    static bool FastMagicSupply();

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _closeClickEvt(D_Control* control) override;

private:
    void _initMagicList();           // lists the recipes
    void _initCompleteMagic();       // lists the bottles
    void _showMagicInfo(int spell);  // opens the spell's page, or refreshes it
    // These fill the page. `now` and `next`: the spell's level, and the one to which it can be refined.
    void showValues(const T_MagicInfo& row, const T_MagicLvlInfo& now, const T_MagicLvlInfo& next);
    void showRefining(const T_MagicInfo& row, const T_MagicLvlInfo& now);
    void _showMagicMain();  // returns from the page to the bottles and recipes
    void buy(int spell);    // cooks the spell, for coins
    void sell(int spell);   // swaps a cooked spell for coins
    void upgrade();  // refines the spell whose page is open; if a spell is being refined, calls `finish`
    void finish();   // offers to finish the current refining at once, for sparks

    D_ListBox *m_bottles = nullptr, *m_recipes = nullptr, *m_values = nullptr;
    int m_spell = -1;  // the spell whose page is open; -1: none
};
