#include "Classes/UI/Camp/CampDungeonHelpFrame.h"

#include "Classes/Data/ModeTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Camp/CampRewards.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

namespace {
constexpr int FloorsARow = 3;
enum : uint32_t { TextIntro = 125618, TextGifts = 125628, TextGift = 125629, TextFloor = 125630 };
}  // namespace

void CampDungeonHelpFrame::_initUI() {
    FormBase::_initUI();
    m_tabs.attach(this, {"CanvasTab_1", "CanvasTab_2"}, {"CanvasHelp", "CanvasReward"});
    m_text.attach(get<D_Canvas>("CanvasHelp"), {.label = "LabelContent", .text = "ScrollLabel"});
    for (const char* own : {"TitleBkgCanvs", "TitleLabel"}) show(own, false);
    fillGifts();
    m_tabs.select(0);
}

void CampDungeonHelpFrame::_setText() {
    FormBase::_setText();
    m_tabs.setText(0, Texts::Rules);
    m_tabs.setText(1, TextGifts);
    m_text.SetText(GetTextInfo(TextIntro));
    setText("CanvasReward.Title.Floor", TextFloor);
    setText("CanvasReward.Title.Reward", TextGift);
}

void CampDungeonHelpFrame::_initData() {
    FormBase::_initData();
    m_tabs.select(m_tabs.selected());
}

// Lists groups of three floors, the last floors first, with the rewards of each group's last floor.
void CampDungeonHelpFrame::fillGifts() {
    auto* list = get<D_ListBox>("CanvasReward.ListBox");
    const int floors = dungeonTables().lastCampDungeon();
    list->Build((floors + FloorsARow - 1) / FloorsARow);
    for (int i = 0, floor = floors; i < list->Count(); ++i, floor -= FloorsARow) {
        const T_CampDungeonInfo* row = dungeonTables().GetCampDungeonInfo(floor);
        if (!row) return;
        D_Canvas* line = list->Data(i);
        line->Show("bkg", (list->Count() - i) % 2 == 0);
        line->SetText("Floor", engine::formatText("%d–%d", std::max(floor - FloorsARow + 1, 1), floor));
        for (size_t k = 0; k < 3; ++k) {
            auto* cell = line->Find<D_Canvas>(engine::formatText("DReward%d", int(k + 1)));
            cell->setVisible(k < row->rewards.size());
            if (k < row->rewards.size()) showCampGift(cell, row->rewards[k], this);
        }
    }
}
