#include "Classes/UI/HeroBattle/HeroBattleShowHeroFrame.h"

#include <algorithm>

#include "Classes/Data/HeroTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/HeroBattle/HeroBattle.h"
#include "Classes/UI/Heroes/HeroHead.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

namespace {

constexpr int OnTop = 101;
constexpr size_t InRow = 6;
constexpr const char* SecondRow = "HeroCanvs6";
enum : uint32_t { TextInvaders = 36524, TextHard = 36527, TextNormal = 992302 };
const std::string List = "CanvasMain.ListBoxBattleHero";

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
    layout()->ZOrder(OnTop);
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
    float below = 0;  // groups are placed from the list's end upwards, each as high as its heroes need
    for (bool hard : {true, false}) {
        auto* group = item->Find<D_Canvas>(hard ? "HardHeroCanvs" : "NormalHeroCanvs");
        group->SetText("TitleLabel", hard ? TextHard : TextNormal);
        const std::vector<uint16_t> heroes = HeroBattle::roster(hard);
        for (size_t i = 0;; ++i) {
            auto* cell =
                dynamic_cast<D_Canvas*>(group->GetControl(engine::formatText("HeroCanvs%d", int(i))));
            if (!cell) break;
            cell->setVisible(i < heroes.size());
            if (i >= heroes.size()) continue;
            cell->setTag(heroes[i]);
            for (const char* part :
                 {"BkImg", "LvlLabel", "Foot", "AwakeImg", "StarImg", "StarNumLabel", "TopLevelImg",
                  "talentIconBg", "CareerImg", "PosyIcon", "PetCanvs", "HeroLockImg", "LockImg"})
                cell->Show(part, false);
            showHeroKind(cell, heroTables().GetHeroInfo(heroes[i]), false);
        }
        const float row = group->Find("HeroCanvs0")->getPositionY() - group->Find(SecondRow)->getPositionY();
        const float empty = heroes.size() > InRow ? 0 : row;
        group->setPositionY(below - empty);
        below += group->getContentSize().height - empty;
    }
    auto* list = get<D_ListBox>(List);
    list->SetViewSize({list->Data(0)->getContentSize().width, below});
}
