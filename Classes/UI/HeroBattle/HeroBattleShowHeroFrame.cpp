#include "Classes/UI/HeroBattle/HeroBattleShowHeroFrame.h"

#include <algorithm>

#include "Classes/Data/HeroTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/HeroBattle/HeroBattle.h"
#include "Classes/UI/Base/Layers.h"
#include "Classes/UI/Heroes/HeroHead.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

namespace {

// In the layout, each group of heroes has two rows of cells, "HeroCanvs0" to "HeroCanvs11".
constexpr size_t CellsInRow = 6;
constexpr const char *FirstRow = "HeroCanvs0", *SecondRow = "HeroCanvs6";
enum : uint32_t { TextInvaders = 36524, TextHard = 36527, TextNormal = 992302 };
const std::string List = "CanvasMain.ListBoxBattleHero";

D_Canvas* cellOf(D_Canvas* group, size_t index) {  // null after the last cell
    return dynamic_cast<D_Canvas*>(group->GetControl(engine::formatText("HeroCanvs%d", int(index))));
}

void showHeroes(D_Canvas* group, const std::vector<uint16_t>& heroes) {
    for (size_t i = 0; D_Canvas* cell = cellOf(group, i); ++i) {
        cell->setVisible(i < heroes.size());
        if (i >= heroes.size()) continue;
        cell->setTag(heroes[i]);
        // Only the portrait and its frame are shown: these are kinds of heroes, without a level or a talent.
        for (const char* part :
             {"BkImg", "LvlLabel", "Foot", "AwakeImg", "StarImg", "StarNumLabel", "TopLevelImg",
              "talentIconBg", "CareerImg", "PosyIcon", "PetCanvs", "HeroLockImg", "LockImg"})
            cell->Show(part, false);
        constexpr bool gray = false;
        showHeroKind(cell, heroTables().GetHeroInfo(heroes[i]), gray);
    }
}

}  // namespace

void HeroBattleShowHeroFrame::Show(FormBase* caller, bool hard) {
    m_caller = caller;
    Show();
    auto* list = get<D_ListBox>(List);
    list->AdjustViewAtIndex(0);
    if (!hard) return;
    // Scrolls to the end of the list, if it doesn't fit into the window.
    engine::Point offset = list->GetViewOffset();
    offset.y = std::max(offset.y, 0.f);
    list->AdjustViewOffset(offset);
}

void HeroBattleShowHeroFrame::_initUI() {
    FormBase::_initUI();
    layout()->ZOrder(AboveOtherWindows);
    get<D_ListBox>(List)->Build(1);
    onClick("BackImg", [this] { closeToCaller(); });
}

void HeroBattleShowHeroFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextInvaders));
}

void HeroBattleShowHeroFrame::_initData() {
    FormBase::_initData();
    auto* item = get<D_ListBox>(List)->Data(0)->Find<D_Canvas>("CanvasItem");
    // Places the groups from the list's lower end upwards. If a group needs only one row of cells, the space
    // of its second row is left out.
    float height = 0;
    for (bool hard : {true, false}) {
        auto* group = item->Find<D_Canvas>(hard ? "HardHeroCanvs" : "NormalHeroCanvs");
        group->SetText("TitleLabel", hard ? TextHard : TextNormal);
        const std::vector<uint16_t> heroes = HeroBattle::roster(hard);
        showHeroes(group, heroes);
        const float rowHeight =
            group->Find(FirstRow)->getPositionY() - group->Find(SecondRow)->getPositionY();
        const float leftOut = heroes.size() > CellsInRow ? 0 : rowHeight;
        group->setPositionY(height - leftOut);
        height += group->getContentSize().height - leftOut;
    }
    auto* list = get<D_ListBox>(List);
    list->SetViewSize({list->Data(0)->getContentSize().width, height});
}
