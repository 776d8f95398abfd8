/*
 * Asks one question before an attack and passes the answer on through a stored callback.
 * `CheckRevive` answers false at once if nobody on a porch is dead; otherwise it opens the window,
 * and each of its three buttons closes it. Two of them hand their answer to `decide`, while the
 * third drops the callback.
 */
#include "Classes/UI/Heroes/ReviveHeroFrame.h"

#include <algorithm>

#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Layers.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"

namespace {

enum : uint32_t { TextFightWithout = 2039, TextRevive = 2040, TextHeroesInBed = 2041 };

// How many heroes on porches are dead.
int fallenHeroes() {
    // Both conditions count: a dead hero without a site is left out, since he wouldn't be part of
    // the fight anyway.
    return int(std::ranges::count_if(ownHeroes(), [](const auto& entry) {
        const Hero& hero = *entry.second;
        return hero.site && hero.reviveTime > 0;
    }));
}

}  // namespace

void ReviveHeroFrame::CheckRevive(BaseFrame* caller, std::function<void(bool)> decided) {
    // Stored before the check, because `decide` takes the callback from this member, also when it
    // answers at once.
    m_decided = std::move(decided);
    if (!fallenHeroes()) return decide(false);
    if (caller) caller->SetPopFrame(this);
    Show();
}

void ReviveHeroFrame::_initUI() {
    BaseFrame::_initUI();
    if (m_pFrame) m_pFrame->SetEvtPriority(AboveScreens);
    onClick("PopFrame.CloseImg", &ReviveHeroFrame::_closeClick);
    onClick("PopFrame.OKCanvs", &ReviveHeroFrame::_fightClick);
    onClick("PopFrame.ReviveCanvs", &ReviveHeroFrame::_reviveClick);
}

void ReviveHeroFrame::_setText() {
    BaseFrame::_setText();
    const std::pair<const char*, uint32_t> texts[] = {{"PopFrame.TitleLabel", Texts::Revive},
                                                      {"PopFrame.TxtLabel", TextHeroesInBed},
                                                      {"PopFrame.OKCanvs.Label", TextFightWithout},
                                                      {"PopFrame.ReviveCanvs.Label", TextRevive}};
    for (auto [path, text] : texts) setText(path, text);
}

void ReviveHeroFrame::_initData() {
    BaseFrame::_initData();
    // One price for the whole group: three dead heroes at 20 sparks each cost 60. A credit of
    // exactly 60 still leaves the button on.
    const int price = fallenHeroes() * StaticDB::Instance()->GetHeroRevivCash();
    const bool affordable = price <= ownCredit();
    auto* button = get<D_Canvas>("PopFrame.ReviveCanvs");
    button->SetText("NumLabel", std::to_string(price));
    button->SetTouchEnable(affordable);
    button->Find<D_Image>("ImgBkg")->SetGray(!affordable);
}

void ReviveHeroFrame::decide(bool revive) {
    // Empties the member before the call. So the callback can start another `CheckRevive` without
    // losing the new callback, and a second click finds nothing to call.
    if (const auto decided = std::exchange(m_decided, {})) decided(revive);
}

void ReviveHeroFrame::_closeClick(D_Control*) {
    // Cleared without a call, so the attack that waits for the answer doesn't go on.
    m_decided = {};
    Close();
}

void ReviveHeroFrame::_fightClick(D_Control*) {
    Close();
    decide(false);
}

void ReviveHeroFrame::_reviveClick(D_Control*) {
    Close();
    decide(true);
}
