#include "Classes/UI/Racing/RacingSetting.h"

#include "Classes/Data/GameStates.h"
#include "Classes/Data/Heroes.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Racing/Racing.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/HeroTeams/FormationAlertFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t { TextPlace = 34523, TextAttack = 34526, TextDefence = 34527 };

HeroIds& saved(int tab) {
    LocalData_Racing& racing = UserLocalData::Instance()->GetRacingHeroInfo();
    return tab == RacingSetting::Attack ? racing.first : racing.second;
}

}  // namespace

std::vector<const Hero*> RacingSetting::squad(E_RacingSettingTab tab) {
    std::vector<const Hero*> heroes;
    for (int32_t id : saved(tab)) {
        const Hero* hero = GetMainPlayer()->GetHeroById(uint32_t(id));
        if (!hero || !hero->fights() || heroes.size() == Most) continue;
        if (std::ranges::none_of(heroes, [hero](const Hero* other) {
                return other->GetHeroInfo()->Mark == hero->GetHeroInfo()->Mark;
            }))
            heroes.push_back(hero);
    }
    return heroes;
}

std::string RacingSetting::page(int tab) { return formatText("CanvsMain.CanvasPage_%d.", tab + 1); }

void RacingSetting::_initUI() {
    FormBase::_initUI();
    m_tabs.attach(this, {"CanvasTab_1", "CanvasTab_2"}, {"CanvsMain.CanvasPage_1", "CanvsMain.CanvasPage_2"});
    m_tabs.onChoose([this](int tab) { choose(tab); });
    for (int tab : {Attack, Defence}) {
        m_squads[size_t(tab)].attach(
            this,
            {.list = page(tab) + "CanvsBottom.HeroListBox", .filter = page(tab) + "FilterCanvs.FilterBtn"},
            HeroPicker::slotsOf(get<D_ListBox>(page(tab) + "CanvsTop.SelectedListBox"), int(Most)),
            {.limit = Most});
        m_squads[size_t(tab)].onChanged([this, tab] { showCount(tab); });
    }
    onClick("BackImg", [this] { _closeClickEvt(nullptr); });
    onClick(page(Attack) + "CanvasSave", [this] { UpdateData(); });
    onClick(page(Defence) + "CanvasStart", [this] {
        if (!GetMainPlayer()->CheckName()) return;
        if (m_squads[Defence].chosen().empty()) return say(Texts::ChooseHeroes);
        UpdateData();
        Close();
        GameLogic::Instance()->SetGameState(StateRacingSetup);
    });
}

void RacingSetting::_setText() {
    FormBase::_setText();
    m_tabs.setText(Attack, TextAttack);
    m_tabs.setText(Defence, TextDefence);
    setText(page(Attack) + "CanvasSave.Label", Texts::Save);
    setText(page(Defence) + "CanvasStart.Label", TextPlace);
}

void RacingSetting::_initData() {
    FormBase::_initData();
    m_opensOtherTab = false;
    const T_NobilityInfo* title =
        itemTables().GetNobilityInfoByBattlePower(int32_t(GetMainPlayer()->GetBattlePower()));
    for (int tab : {Attack, Defence}) {
        m_squads[size_t(tab)].open(saved(tab));
        if (title) {
            setPicture(page(tab) + "CanvsTop.CanvasRight.NobilityImage", title->Icon);
            setPicture(page(tab) + "CanvsTop.CanvasRight.NobilityNumImage", title->Icon1);
        }
        showCount(tab);
    }
    m_tabs.select(Attack);
}

void RacingSetting::Reset() {
    if (!IsShow()) return;
    for (HeroPicker& squad : m_squads) squad.refresh();
}

void RacingSetting::showCount(int tab) {
    const HeroPicker& squad = m_squads[size_t(tab)];
    setText(page(tab) + "CanvsTop.NumLabel",
            nameAndCount(GetTextInfo(Texts::ChooseHeroes), int64_t(squad.chosen().size()), Most));
    if (tab == Attack) enable(page(tab) + "CanvasSave", squad.isChanged());
}

// Before the player leaves the page of attackers, he is asked whether to save them. Defenders are always
// saved.
void RacingSetting::choose(int tab) {
    if (tab == m_tabs.selected()) return;
    if (tab == Defence && m_squads[Attack].isChanged()) {
        m_opensOtherTab = true;
        return askFirst();
    }
    if (tab == Attack) UpdateData();
    m_tabs.select(tab);
}

void RacingSetting::askFirst() { FormationAlertFrame::Instance()->Show(FormationRacing); }

void RacingSetting::UpdateData() {
    for (int tab : {Attack, Defence}) {
        saved(tab) = m_squads[size_t(tab)].chosen();
        std::ranges::sort(saved(tab));
        m_squads[size_t(tab)].keep();
    }
    UserLocalData::Instance()->SetChanged(LocalRacing);
    UserLocalData::Instance()->FlushData(LocalRacing);
    showCount(Attack);  // also disables the button that saves
    if (m_tabs.selected() == Attack) say(Texts::Saved);
}

void RacingSetting::BackFrame() {
    m_squads[Attack].open(saved(Attack));
    showCount(Attack);
    if (std::exchange(m_opensOtherTab, false)) return m_tabs.select(Defence);
    leave();
}

void RacingSetting::_closeClickEvt(D_Control*) {
    m_opensOtherTab = false;
    if (m_tabs.selected() == Defence)
        UpdateData();
    else if (m_squads[Attack].isChanged())
        return askFirst();
    leave();
}

void RacingSetting::leave() {
    if (GetMainPlayer()->CheckRacingTime(TellingWhen)) Screens::show("RacingFrame");
    Close();
}
