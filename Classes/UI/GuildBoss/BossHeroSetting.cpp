#include "Classes/UI/GuildBoss/BossHeroSetting.h"

#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/GuildBoss/GuildBoss.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/GuildBoss/ProtectorSign.h"
#include "Classes/UI/HeroTeams/FormationAlertFrame.h"
#include "Classes/Widgets/D_ListBox.h"

namespace {

const std::string InfoPanel = "CanvsMain.CanvsTop.CanvasRight.";

}  // namespace

void BossHeroSetting::Show(E_UserLocalDataType choice, FormBase* caller, std::function<void()> fight) {
    m_choice = choice;
    m_caller = caller;
    m_fight = std::move(fight);
    Show();
}

void BossHeroSetting::_initUI() {
    FormBase::_initUI();
    auto* slots = get<D_ListBox>("CanvsMain.CanvsTop.SelectedListBox");
    m_picker.attach(
        this, {.list = "CanvsMain.CanvsBottom.HeroListBox", .filter = "CanvsMain.FilterCanvs.FilterBtn"},
        HeroPicker::slotsOf(slots, int(GuildBoss::MostHeroes)),
        {.limit = GuildBoss::MostHeroes, .inOrder = true});
    m_picker.onChanged([this] { showTeam(); });
    onClick("BackImg", [this] { leave(); });
    onClick("CanvsMain.CanvasSave", [this] {
        UpdateData();
        if (!m_fight || m_picker.chosen().empty()) return;
        const auto fight = std::exchange(m_fight, {});  // the window may open again without a fight
        BackFrame();
        fight();
    });
}

void BossHeroSetting::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::WhoComesAlong));
}

void BossHeroSetting::_initData() {
    FormBase::_initData();
    setText("CanvsMain.CanvasSave.Label", m_fight ? Texts::Fight : Texts::Save);
    m_picker.open(UserLocalData::Instance()->_checkHeroIds(m_choice));
    showTeam();
}

void BossHeroSetting::showTeam() {
    setText(InfoPanel + "NumLabel", nameAndCount(GetTextInfo(Texts::ChooseHeroes),
                                                 int64_t(m_picker.chosen().size()), GuildBoss::MostHeroes));
    enable("CanvsMain.CanvasSave", m_picker.isChanged());
    showProtector(get<D_Canvas>(InfoPanel + "CanvasProtector"), m_picker.heroes());
}

void BossHeroSetting::UpdateData() {
    m_picker.save(m_choice);
    showTeam();
    say(Texts::Saved);
}

void BossHeroSetting::leave() {
    if (m_picker.isChanged()) return FormationAlertFrame::Instance()->Show(FormationBoss);
    BackFrame();
}
