#include "Classes/UI/HeroBattle/HeroBattleShowHeroFrame.h"

#include "Classes/Data/GameStates.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/HeroBattle/HeroBattle.h"
#include "Classes/UI/Heroes/HeroHead.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

namespace {

constexpr int OnTop = 101;
enum : uint32_t { TextInvaders = 36524, TextHard = 36527, TextNormal = 60101 };
const std::string List = "CanvasMain.ListBoxBattleHero";

}  // namespace

void HeroBattleShowHeroFrame::Show(FormBase* caller, bool hard) {
    constexpr float hardPart = 0.45f;
    m_caller = caller;
    Show();
    auto* list = get<D_ListBox>(List);
    list->AdjustViewAtIndex(0);
    if (!hard || !list->Count()) return;
    engine::Point offset = list->GetViewOffset();
    offset.y += float(list->Data(0)->Height()) * hardPart;
    list->AdjustViewOffset(offset);
}

void HeroBattleShowHeroFrame::_initUI() {
    FormBase::_initUI();
    layout()->ZOrder(OnTop);
    get<D_ListBox>(List)->Build(1);
    onClick("BackImg", [this] {
        Close();
        if (FormBase* caller = m_caller) caller->ShowFrame();
    });
}

void HeroBattleShowHeroFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextInvaders));
}

void HeroBattleShowHeroFrame::_initData() {
    FormBase::_initData();
    auto* item = get<D_ListBox>(List)->Data(0)->Find<D_Canvas>("CanvasItem");
    for (bool hard : {false, true}) {
        auto* group = item->Find<D_Canvas>(hard ? "HardHeroCanvs" : "NormalHeroCanvs");
        group->SetText("TitleLabel", hard ? TextHard : TextNormal);
        const std::vector<uint16_t> heroes = HeroBattle::roster(hard);
        for (size_t i = 0;; ++i) {
            auto* cell = dynamic_cast<D_Canvas*>(group->GetControl(engine::formatText("HeroCanvs%d", int(i))));
            if (!cell) break;
            cell->setVisible(i < heroes.size());
            if (i >= heroes.size()) continue;
            cell->setTag(heroes[i]);
            for (const char* part : {"BkImg", "LvlLabel", "Foot", "AwakeImg", "StarImg", "StarNumLabel", "TopLevelImg",
                                     "talentIconBg", "CareerImg", "PosyIcon", "PetCanvs", "HeroLockImg", "LockImg"})
                cell->Show(part, false);
            showHeroKind(cell, heroTables().GetHeroInfo(heroes[i]), false);
        }
    }
}
