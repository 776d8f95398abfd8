// The window of ranks, with the player's battle power. Each rank has a box with a daily reward; some also
// introduce features of the game, or have a gift that can be bought once.
#pragma once

#include <functional>
#include <map>
#include <string>

#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"

class D_ListBox;
struct T_NobilityInfo;

class NobilityFrame : public FormBase, public Refreshable {
public:
    NobilityFrame() : FormBase("Nobility.xml") {}
    static NobilityFrame* Instance() { return single<NobilityFrame>(); }

    void Refresh() override { UpdateNobility(); }
    void UpdateNobility();  // shows the player's rank and the list of ranks anew

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    void showHeader();
    void showRanks();
    void showRank(D_Canvas* row, const T_NobilityInfo& rank);
    void showBonuses(D_Canvas* row, const T_NobilityInfo& rank);
    // Returns the x position after the last feature, where the gift is placed.
    float showFeatures(D_Canvas* row, const T_NobilityInfo& rank);
    void showGift(D_Canvas* row, const T_NobilityInfo& rank, float x);
    // Sets what a tap on the icon in `canvas` does, in place of what it did before.
    void onIcon(D_Canvas* row, const std::string& canvas, std::function<void()> tapped);
    void takeDailyBox();

    D_ListBox* m_ranks = nullptr;
    Effects m_boxGlow, m_giftGlow;      // on the box and the gift of the player's own rank
    std::map<int, Effects> m_rowGlows;  // on the gifts in the list, by rank
};
