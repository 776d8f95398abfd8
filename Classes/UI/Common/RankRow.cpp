#include "Classes/UI/Common/RankRow.h"

#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_UI.h"

using namespace engine;

void showRank(D_Canvas* row, const RankRow& rank) {
    constexpr Color3 medals[] = {{255, 216, 115}, {214, 222, 240}, {224, 160, 110}}, other{255, 255, 255};
    const bool medal = rank.rank >= 1 && rank.rank <= int(std::size(medals));
    row->SetText("RankLabel", std::to_string(rank.rank));
    row->Find<D_Label>("RankLabel")->SetColor(medal ? medals[rank.rank - 1] : other);
    row->SetText("NameLabel", rank.name.empty() ? "???" : rank.name);
    row->SetText("PointsLabel", amountText(rank.points));
    row->Show("Own", rank.isOwn);
}

void makeRoomForOwn(D_Control* own, D_ListBox* list, int row) {
    constexpr float gap = 14;
    if (row >= 0) own->setVisible(false);
    const float foot = own->getPositionY();
    list->SetLowerEdge(own->isVisible() ? foot + own->getContentSize().height + uiScaled(gap) : foot);
    const int inSight = list->Height() / std::max(list->GetTemplate()->Height(), 1);
    if (row >= 0 && row < list->Count()) scrollTo(list, std::max(row - (inSight - 1) / 2, 0));
}
