/*
 * Fills a help window with two tabs, one for the rules and one for a list of daily rewards. The
 * list is built along with the layout, straight from the dungeon tables, and doesn't depend on the
 * player's progress. When the window gets its data, it just selects again the tab that `m_tabs`
 * remembers.
 */
#include "Classes/UI/Camp/CampDungeonHelpFrame.h"

#include <algorithm>

#include "Classes/Data/ModeTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Camp/CampLook.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

namespace {
enum Tab { RulesTab, GiftsTab };
constexpr int FloorsARow = 3;
enum : uint32_t { TextRules = 125618, TextGifts = 125628, TextEveryDay = 125629, TextFloors = 125630 };
}  // namespace

void CampDungeonHelpFrame::_initUI() {
    FormBase::_initUI();
    m_tabs.attach(this, {"CanvasTab_1", "CanvasTab_2"}, {"CanvasHelp", "CanvasReward"});
    m_text.attach(get<D_Canvas>("CanvasHelp"), {.label = "LabelContent", .text = "ScrollLabel"});
    // The tabs are in the place of the window's title.
    for (const char* part : {"TitleBkgCanvs", "TitleLabel"}) show(part, false);
    fillGifts();
    m_tabs.select(RulesTab);
}

void CampDungeonHelpFrame::_setText() {
    FormBase::_setText();
    m_tabs.setText(RulesTab, Texts::Rules);
    m_tabs.setText(GiftsTab, TextGifts);
    m_text.SetText(GetTextInfo(TextRules));
    setText("CanvasReward.Title.Floor", TextFloors);
    setText("CanvasReward.Title.Reward", TextEveryDay);
}

void CampDungeonHelpFrame::_initData() {
    FormBase::_initData();
    m_tabs.select(m_tabs.selected());
}

// Lists groups of three floors, the last floors first, with the rewards of each group's last floor.
void CampDungeonHelpFrame::fillGifts() {
    auto* list = get<D_ListBox>("CanvasReward.ListBox");
    const int floors = dungeonTables().lastCampDungeon();
    // Rounds up, so that floors left over get a row of their own: 10 floors make (10 + 2) / 3 = 4
    // rows.
    list->Build((floors + FloorsARow - 1) / FloorsARow);
    for (int i = 0; i < list->Count(); ++i) {
        // Counts down from the highest floor, so that a group cut short comes last. With 10 floors
        // the rows are 8–10, 5–7, 2–4 and 1–1; in the last one `first` would be -1 without
        // `std::max`.
        const int last = floors - i * FloorsARow, first = std::max(last - FloorsARow + 1, 1);
        const T_CampDungeonInfo* floor = dungeonTables().GetCampDungeonInfo(last);
        if (!floor) return;
        D_Canvas* row = list->Data(i);
        const int fromBelow = list->Count() - i;
        // Counted from the bottom, so that the lowest row, where `fromBelow` is 1, has no
        // background however many rows there are.
        row->Show("bkg", fromBelow % 2 == 0);  // on every second row
        row->SetText("Floor", engine::formatText("%d–%d", first, last));
        showFloorRewards(row, "DReward", floor->rewards, this);
    }
}
