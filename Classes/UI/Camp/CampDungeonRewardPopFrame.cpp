#include "Classes/UI/Camp/CampDungeonRewardPopFrame.h"

#include "Classes/Data/ModeTables.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Layers.h"
#include "Classes/UI/Camp/CampRewards.h"
#include "engine/base/FormatText.h"

namespace {
enum : uint32_t { TextFirst = 125625, TextDaily = 125626 };
}  // namespace

CampDungeonRewardPopFrame::CampDungeonRewardPopFrame() : BaseFrame("CampDungeonRewardPop.xml") {
    m_bCenter = true;
    m_bShade = true;
}

void CampDungeonRewardPopFrame::_initUI() {
    BaseFrame::_initUI();
    layout()->SetEvtPriority(AboveScreens);
    onClick(
        "ImgBkg", [this] { Close(); }, Silent);
}

void CampDungeonRewardPopFrame::_setText() {
    BaseFrame::_setText();
    setText("CanvasReward.Title1Label", TextFirst);
    setText("CanvasReward.Title2Label", TextDaily);
    setText("TipLabel", Texts::TapOutside);
}

void CampDungeonRewardPopFrame::Show(int floor) {
    if (!dungeonTables().GetCampDungeonInfo(floor)) return;
    m_floor = floor;
    Show();
}

void CampDungeonRewardPopFrame::_initData() {
    const T_CampDungeonInfo* row = dungeonTables().GetCampDungeonInfo(m_floor);
    if (!row) return;
    const auto fill = [&](const char* cells, const auto& gifts) {
        for (size_t i = 0; i < 3; ++i) {
            auto* cell = get<D_Canvas>(engine::formatText(cells, int(i + 1)));
            cell->setVisible(i < gifts.size());
            if (i < gifts.size()) showCampGift(cell, gifts[i], this);
        }
    };
    fill("CanvasReward.Reward%d", row->firstRewards);
    fill("CanvasReward.DReward%d", row->rewards);
}
