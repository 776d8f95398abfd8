#include "Classes/UI/Common/RankRow.h"

#include <cmath>

#include "Classes/Platform/base/Helpers.h"
#include "Classes/UI/Base/Places.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/actions/Actions.h"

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

void hideWhileInSight(D_Control* own, D_ListBox* list, int row) {
    constexpr int watching = 77;
    constexpr float often = 0.1f;
    own->stopActions(watching);
    if (row < 0) return;
    const auto look = bind(own, [=](Node*) {
        if (row >= list->Count()) return;
        const float away = std::abs(middleOf(list->Data(row)).y - middleOf(list).y);
        own->setVisible(away > list->getContentSize().height / 2);
    });
    look(own);
    auto* watch = RepeatForever::create(Sequence::create(Delay::create(often), Call::create(look)));
    watch->setTag(watching);
    own->run(watch);
}
