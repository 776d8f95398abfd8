/*
 * Shows two sets of rewards for one floor, those for clearing it first and the daily ones.
 * `Show(int)` keeps the floor in `m_floor` before it calls the base's `Show`, and `_initData`
 * reads it from there to fill the cells.
 */
#include "Classes/UI/Camp/CampDungeonRewardPopFrame.h"

#include "Classes/Data/ModeTables.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Layers.h"
#include "Classes/UI/Camp/CampLook.h"
#include "Classes/Widgets/D_Canvas.h"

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
    // Checked before `m_floor` changes, so a floor that doesn't exist leaves the window as it is.
    if (!dungeonTables().GetCampDungeonInfo(floor)) return;
    m_floor = floor;
    Show();
}

void CampDungeonRewardPopFrame::_initData() {
    const T_CampDungeonInfo* row = dungeonTables().GetCampDungeonInfo(m_floor);
    if (!row) return;
    auto* cells = get<D_Canvas>("CanvasReward");
    showFloorRewards(cells, "Reward", row->firstRewards, this);
    showFloorRewards(cells, "DReward", row->rewards, this);
}
