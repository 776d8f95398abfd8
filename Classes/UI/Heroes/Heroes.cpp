// Installs the screens of the player's heroes.
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/Heroes/HeroNews.h"
#include "Classes/Logic/Heroes/HeroRecruits.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/Player/PlayerNews.h"
#include "Classes/Net/GiftRecords.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Net/RecruitRecords.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "Classes/UI/Gifts/GiftBagFrame.h"
#include "Classes/UI/Heroes/HeroAwakeFrame.h"
#include "Classes/UI/Heroes/HeroClipFrame.h"
#include "Classes/UI/Heroes/HeroFrame.h"
#include "Classes/UI/Heroes/HeroFrame_Preference.h"
#include "Classes/UI/Heroes/HeroFrame_Recruit.h"
#include "Classes/UI/Heroes/HeroHandleFrame.h"
#include "Classes/UI/Heroes/HeroPeakLevelBookFrame.h"
#include "Classes/UI/Heroes/HeroPeakLevelFrame.h"
#include "Classes/UI/Heroes/HeroPromotionFrame.h"
#include "Classes/UI/Heroes/HeroSelectFrame.h"
#include "Classes/UI/Heroes/HeroTalentRefreshFrame.h"
#include "Classes/UI/Heroes/RefreshOptionFrame.h"
#include "engine/base/FormatText.h"

namespace {

enum : uint32_t { TextBuyCallingCards = 36513 };

void addScreens() {
    Screens::add("HeroFrame", [] { return HeroFrame::Instance(); });
    Screens::add("HeroHandleFrame", [] { return HeroHandleFrame::Instance(); });
    Screens::add("HeroSelectFrame", [] { return HeroSelectFrame::Instance(); });
    Screens::add("HeroAwakeFrame", [] { return HeroAwakeFrame::Instance(); });
    Screens::add("HeroClipFrame", [] { return HeroClipFrame::Instance(); });
    Screens::add("HeroPeakLevelFrame", [] { return HeroPeakLevelFrame::Instance(); });
    Screens::add("HeroPeakLevelBookFrame", [] { return HeroPeakLevelBookFrame::Instance(); });
    Screens::add("HeroPromotionFrame", [] { return HeroPromotionFrame::Instance(); });
    Screens::add("HeroFrame_Preference", [] { return HeroFrame_Preference::Instance(); });
    Screens::add("HeroFrame_Recruit", [] { return HeroFrame_Recruit::Instance(); });
    Screens::add("HeroTalentRefreshFrame", [] { return HeroTalentRefreshFrame::Instance(); });
    Screens::add("RefreshOptionFrame", [] { return RefreshOptionFrame::Instance(); });
}

// Lets the player buy calling cards for the limited offer, in the device's store.
void sellLimitedHero() {
    const auto buy = [](const PaidArgs&) {
        PlatformImpl::getInstance()->BuyItem(HeroRecruits::limitedOffer().product,
                                             GetMainPlayer()->GetUserId());
    };
    const auto question = [](const PaidArgs&) {
        const int cards = int(HeroRecruits::limitedOffer().cardsNeeded);
        return engine::formatText(GetTextInfo(TextBuyCallingCards), cards);
    };
    const auto price = [](const PaidArgs&) {
        return GiftBagFrame::fullPrice(CurrencyNone, float(HeroRecruits::limitedOffer().price));
    };
    PaidActions::on(PayLimitedHero, {.run = buy, .question = question, .price = price});
}

void installRecruitment() {
    using Recruit = HeroFrame_Recruit;
    PlayerHub::on(PlayerHub::Tick::Recruit, [](float seconds) {
        GetMainPlayer()->_heroRecruitTimeUpdate(seconds);
        Recruit::Instance()->Update();
    });
    HeroNews::offersChanged.listen([] { Recruit::Instance()->InitTabAndMenu(); });
    HeroNews::recruitAnswered.listen([] { Recruit::Instance()->SetRecruitOneEnable(true); });
    HeroNews::came.listen([](HeroNews::Draw draw, const std::vector<NewHero>& heroes) {
        switch (draw) {
            case HeroNews::Draw::Recruit: return Recruit::Instance()->RespRecruitHero(heroes);
            case HeroNews::Draw::Limited: return Recruit::Instance()->RespHeroACGet(heroes);
            case HeroNews::Draw::Lottery: return Recruit::Instance()->RespHeroLotteryGet(heroes);
        }
    });
    HeroNews::swapAnswered.listen([] { HeroClipFrame::Instance()->RespHeroClipExchange(); });
    PlayerHub::on(PlayerHub::Clear::Recruit, [] { Recruit::Instance()->InitFirstData(); });
    PlayerNews::heroClipsChanged.listen([] { HeroClipFrame::Instance()->UpdateHeroClip(); });
    PlayerHub::onValue([](int type) {
        if (type == HonorChanged) Recruit::Instance()->UpdateRecruitHonorValue();
    });
    sellLimitedHero();
    Recruit::installAnswers();
}

void installTalents() {
    using Talents = HeroTalentRefreshFrame;
    PlayerHub::on(PlayerHub::Clear::TalentRefresh, [] { Talents::Instance()->InitFirstData(); });
    PlayerHub::on(PlayerHub::Snapshot::TalentRefresh,
                  [](const MSG_RESP_ROLEINFO& role) { Talents::Instance()->Remember(role.pendingTalent); });
    PlayerHub::on(PlayerHub::Tick::TalentRefresh, [](float seconds) {
        GetMainPlayer()->_heroRefreshTalentTimeUpdate(seconds);
        Talents::Instance()->Update();
    });
    HeroNews::talentCame.listen([](HeroNews::Talent came) {
        Talents::Instance()->RespFreshTalent(came.hero, came.talent, came.kept);
    });
    HeroNews::talentRefused.listen([] { Talents::Instance()->Refused(); });
    HeroNews::talentUpgradeAnswered.listen([](HeroNews::Answer answer) {
        Talents::Instance()->RespUpgradeTalent(answer == HeroNews::Answer::Done);
    });
    HeroNews::secondTalentAnswered.listen([](const HeroNews::SecondTalent& second) {
        HeroFrame::Instance()->RespActiveTalent(second.hero, second.asked,
                                                second.answer == HeroNews::Answer::Done);
    });
    for (const E_PayAlertType question : {PayTalent, PayTalentFull})
        PaidActions::on(
            question, {.run = [=](const PaidArgs& a) { Talents::Instance()->Confirmed(question, a.ticked); },
                       .ticked = [=](const PaidArgs&) { return Talents::Instance()->isTicked(question); }});
    // When the player has agreed to an alert, shows the talents' window again before `act` runs.
    const auto onAgreed = [](int alert, AlertAction act) {
        Alerts::ok(alert, [act](const AlertArgs& a) {
            Talents::Instance()->ShowFrame();
            act(a);
        });
    };
    for (const E_AlertType question : {AlertDrawnTalentGood, AlertDrawnTalentGoodFull})
        onAgreed(question, [](Talents::REFRESH_COST cost) { Talents::Instance()->DoReqRefreshTalent(cost); });
    onAgreed(AlertKeepTalent, [](const AlertArgs&) { Talents::Instance()->DoReqRePlaceTalent(); });
    onAgreed(AlertRaiseTalent, [](const AlertArgs&) { Talents::Instance()->DoReqUpgradeHeroTalent(); });
    for (int tea : {TalentTea, StrongTea}) ItemUse::onUsed(tea, [] { Talents::Instance()->Asked(); });
    CItemMgr::onCountChanged([](ItemInfo) { Talents::Instance()->Refresh(); });
}

void installGrowth() {
    PlayerHub::on(PlayerHub::Tick::Heroes, [](float seconds) {
        GetMainPlayer()->_heroUpdate(seconds);
        HeroFrame::Instance()->Update();
    });
    HeroNews::grown.listen([] { HeroFrame::Instance()->Refresh(); });
    HeroNews::placeBought.listen([] { HeroFrame::Instance()->MainCanvas_AddHeroGrid(); });
    HeroNews::heroExpChanged.listen([] {
        HeroHandleFrame::Instance()->RespUpgradeHeroExp();
        HeroPeakLevelBookFrame::Instance()->RespUpgradeHeroExp();
        HeroPeakLevelFrame::Instance()->RefreshAll();
    });
    HeroNews::skillExpChanged.listen([] { HeroHandleFrame::Instance()->RespUpgradeHeroSkillExp(); });
    HeroNews::promoted.listen([] {
        HeroPromotionFrame::Instance()->RespUpgradeHeroStar();
        HeroHandleFrame::Instance()->RespUpgradeHeroStar();
    });
    HeroNews::awakeningAnswered.listen([](HeroNews::Answer answer) {
        HeroAwakeFrame::Instance()->RespHeroAwake(answer == HeroNews::Answer::Done);
    });
    HeroNews::peakAnswered.listen([] { HeroPeakLevelFrame::Instance()->RefreshAll(); });
    CItemMgr::onCountChanged([](ItemInfo) {
        HeroSelectFrame::Instance()->RefreshBookNum();
        HeroAwakeFrame::Instance()->ReflashItem();
    });
    PaidActions::on(PayHeroPromotion, [](uint32_t hero) { RequestUpgradeHeroStar(hero); });
    PaidActions::on(PayRevive, [](uint32_t hero) { RequestReviveHero(hero); });
}

// Questions before precious heroes or books are used up.
void askBeforeLosses() {
    Alerts::closeButton(AlertTeachersPrecious,
                        [](const AlertArgs&) { HeroFrame::Instance()->ShowHeroDevour(); });
    Alerts::ok(AlertTeachersPrecious, [](const AlertArgs&) {
        HeroFrame::Instance()->ShowFrame();
        HeroFrame::Instance()->DevourHeros();
    });
    Alerts::ok(AlertBooksPrecious, [](const AlertArgs&) {
        HeroHandleFrame::Instance()->ShowFrame();
        HeroHandleFrame::Instance()->DevourItemForHero();
    });
}

}  // namespace

void InstallHeroScreens() {
    addScreens();
    installTalents();
    installGrowth();
    installRecruitment();
    askBeforeLosses();
}
