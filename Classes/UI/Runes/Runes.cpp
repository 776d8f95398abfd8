// Installs the windows of verses and runes, and handles their messages.
#include "Classes/Data/ItemKinds.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/RunesMessages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Heroes/HeroFrame.h"
#include "Classes/UI/Runes/ComposeHeroPosyFrame.h"
#include "Classes/UI/Runes/PosyCells.h"
#include "Classes/UI/Runes/RunesFrame.h"

namespace {
enum : uint32_t {
    TextTooLittle = 34336,
    TextLinesMade = 34337,
    TextNoRoomToMelt = 34409,
    TextRunesMade = 34977,
    TextFailed = 34979,
    TextNowRune = 44425,
    TextNowLines = 44426
};

ComposeHeroPosyFrame& workshop() { return *ComposeHeroPosyFrame::Instance(); }

void RespInlayHeroPosy(const MSG_RESP_INLAYHEROPOSY& m) {
    Hero* hero = ownHero(uint32_t(m.hero));
    if (!hero) return;
    if (m.result == m.BagFull) return say(Texts::BagFull);
    if (m.result != m.Done) return;
    if (m.position < 1 || m.position > int(hero->GetPosys().size())) return;
    const HeroPosys before = hero->HasPosys();
    if (m.operation == InlayRemove)
        hero->UnInlayPosyId(uint8_t(m.position - 1));
    else
        hero->InlayPosyId(uint8_t(m.position - 1), m.item);
    const bool kindHasChanged = before != NothingWritten && before != hero->HasPosys();
    if (m.operation == InlayInPlace && kindHasChanged)
        say(before == RuneWritten ? TextNowLines : TextNowRune);
    HeroFrame::Instance()->RespInlayHeroPosy(m);
}

void RespUpgradePosy(const MSG_RESP_UPGRADEPOSY& m) {
    Hero* hero = ownHero(m.hero);
    if (!hero) return;
    const auto [first, second, third, fourth] = hero->GetPosys();  // the hero keeps his lines
    hero->SetPosyInfo(uint8_t(m.level), first, second, third, fourth);
    HeroFrame::Instance()->Refresh();
}

void RespComposeHeroPosy(const MSG_RESP_COMPOSEHEROPOSY& message) {
    if (message.result != message.Made) return say(Texts::NoRoomForBetter);
    say(TextLinesMade);
    workshop().itemsChanged();
}

void RespMeltingHeroPosy(const MSG_RESP_MELTINGHEROPOSY& m) {
    if (m.result == m.BagFull) say(TextNoRoomToMelt);
    if (m.result != m.Made) return;
    AudioManager::Instance()->PlayEffect(WorkSound);
    workshop().MeltingRefresh(m.made);
}

void RespExchangeRunes(const MSG_RESP_RUNES& message) {
    const bool made = message.result == message.Done;
    say(made ? TextRunesMade : TextFailed);
    if (made) workshop().itemsChanged();
}

void RespUpgradeRunes(const MSG_RESP_RUNES& message) {
    using Answer = MSG_RESP_RUNES;
    switch (Answer::Result(message.result)) {
        case Answer::Done: say(Texts::Done); return workshop().itemsChanged();
        case Answer::TooLittle: return say(TextTooLittle);
        case Answer::Failed: return say(TextFailed);
    }
}

}  // namespace

void InstallRunes() {
    Screens::add("RunesFrame", [] { return RunesFrame::Instance(); });
    Screens::add("ComposeHeroPosyFrame", [] { return ComposeHeroPosyFrame::Instance(); });
    Shortcuts::on("HeroFrame::ShowHeroPosy",
                  [](const ScreenTarget&) { return HeroFrame::Instance()->ShowHeroPosy(); });
    CItemMgr::onCountChanged([](ItemInfo item) {
        if (GetItemLogicType(item.id) == LogicRune) RunesFrame::Instance()->newShow();
    });
    Messages::on<MSG_RESP_INLAYHEROPOSY>(RespInlayHeroPosy);
    Messages::on<MSG_RESP_COMPOSEHEROPOSY>(RespComposeHeroPosy);
    Messages::on<MSG_RESP_UPGRADEPOSY>(RespUpgradePosy);
    Messages::on<MSG_RESP_MELTINGHEROPOSY>(RespMeltingHeroPosy);
    Messages::on<MSG_RESP_RUNES>(1564, RespExchangeRunes);  // lines were exchanged for runes
    Messages::on<MSG_RESP_RUNES>(1566, RespUpgradeRunes);   // runes were combined to better ones
    Alerts::ok(AlertMeltGood, [](const AlertArgs&) {
        workshop().MeltingAgreed();
        return true;  // shows the workshop again
    });
    Alerts::closed(AlertMeltGood, [](const AlertArgs&) { workshop().MeltingSetSelectedItem(); });
}
