#include "Classes/UI/Dungeons/CleanHeroSetting.h"

#include <algorithm>

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/FunctionHelp.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/Dungeons/Dungeons.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/DungeonsMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

namespace {

enum : uint32_t { TextWhoLearns = 34639 };

}  // namespace

void CleanHeroSetting::_initUI() {
    FormBase::_initUI();
    auto* chosen = get<D_ListBox>("CanvsMain.CanvsTop.SelectedListBox");
    m_picker.attach(this, {.list = "CanvsMain.CanvsBottom.HeroListBox", .filter = "FilterCanvs.FilterBtn"},
                    HeroPicker::slotsOf(chosen, int(MostInSweep)), {.limit = MostInSweep});
    m_picker.onChanged([this] { showCount(); });
    onClick("BackImg", [this] { goBack(); });
    onClick("CanvsMain.CanvasRight.CanvasStart", [this] { start(); });
}

void CleanHeroSetting::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::WhoGoesAlong));
    setText("CanvsMain.CanvasRight.CanvasStart.Label", Texts::Sweep);
    setText("CanvsMain.CanvasRight.Label", TextWhoLearns);
}

void CleanHeroSetting::Show(E_CleanType kind, int stage) {
    setStage(kind, stage);
    Show();
}

void CleanHeroSetting::_initData() {
    FormBase::_initData();
    m_picker.open(UserLocalData::Instance()->_checkHeroIds(LocalSweepHeroes));
    showCount();
}

void CleanHeroSetting::showCount() {
    setText("CanvsMain.CanvasRight.NumLabel",
            engine::formatText("%d/%d", int(m_picker.chosen().size()), int(MostInSweep)));
}

void CleanHeroSetting::Close(bool animated) {
    FormBase::Close(animated);
    save();
}

// Saves the chosen heroes, sorted by id.
void CleanHeroSetting::save() {
    if (!m_picker.isChanged()) return;
    HeroIds& heroes = UserLocalData::Instance()->heroes(LocalSweepHeroes);
    heroes = m_picker.chosen();
    std::ranges::sort(heroes);
    UserLocalData::Instance()->SetChanged(LocalSweepHeroes);
    UserLocalData::Instance()->FlushData(LocalSweepHeroes);
    m_picker.keep();
}

void CleanHeroSetting::goBack() {
    Close();
    Screens::showAgain(m_kind == SweepsDungeon ? "DungenMainFrame" : defence.screen);
}

void CleanHeroSetting::start() {
    if (m_picker.chosen().empty()) return say(Texts::ChooseHeroes);
    // The last attempt has just been requested. Another tap would offer the player a ticket for one more.
    if (m_kind == SweepsDefence && defence.waits && defence.waits()) return;
    save();  // the request is sent with the saved heroes
    if (m_kind == SweepsDefence && !GetMainPlayer()->defensiveAttempts &&
        playerItemUse->CanUseItem(DefenceTicket))
        return FunctionHelp::WantToDo(HelpUseItem, TicketAndSweep, this);
    DoRequestInstanceClean();
}

void CleanHeroSetting::DoRequestInstanceClean() {
    if (m_kind == SweepsDungeon)
        SweepDungen(uint16_t(m_stage));
    else if (defence.request)
        defence.request(m_stage);
}
