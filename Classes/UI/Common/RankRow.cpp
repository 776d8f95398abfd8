#include "Classes/UI/Common/RankRow.h"

#include <algorithm>
#include <iterator>

#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_UI.h"

using namespace engine;

void showRank(D_Canvas* row, const RankRow& rank) {
    constexpr Color3 gold{255, 216, 115}, silver{214, 222, 240}, bronze{224, 160, 110};
    constexpr Color3 medals[] = {gold, silver, bronze};
    const bool hasMedal = rank.rank >= 1 && rank.rank <= int(std::size(medals));
    row->SetText("RankLabel", std::to_string(rank.rank));
    row->Find<D_Label>("RankLabel")->SetColor(hasMedal ? medals[rank.rank - 1] : White);
    row->SetText("NameLabel", rank.name.empty() ? "???" : rank.name);
    row->SetText("PointsLabel", amountText(rank.points));
    row->Show("Own", rank.isOwn);
}

void makeRoomForOwn(D_Control* own, D_ListBox* list, int row) {
    constexpr float gap = 14;  // gap between row and list, in units of layouts
    if (row >= 0) own->setVisible(false);
    const float bottom = own->getPositionY();
    list->SetLowerEdge(own->isVisible() ? bottom + own->getContentSize().height + uiScaled(gap) : bottom);
    if (row < 0 || row >= list->Count()) return;
    // Scrolls the player's row to the middle of the list.
    const int rowsInSight = list->Height() / std::max(list->GetTemplate()->Height(), 1);
    scrollTo(list, std::max(row - (rowsInSight - 1) / 2, 0));
}
