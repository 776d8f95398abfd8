#include "Classes/UI/Heroes/Heroes.h"

#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Player/PlayerBase.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Net/NetCenter/HeroMessages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/UI/Base/Screens.h"
#include "Classes/UI/Heroes/HeroFrame.h"
#include "Classes/UI/Heroes/HeroFrame_Preference.h"
#include "Classes/UI/Heroes/HeroFrame_Recruit.h"
#include "Classes/UI/Heroes/HeroHandleFrame.h"
#include "Classes/UI/Heroes/HeroPromotionFrame.h"
#include "Classes/UI/Heroes/HeroTalentRefreshFrame.h"
#include "Classes/UI/Heroes/RefreshOptionFrame.h"

namespace {

void installRecruitment() {
    using Recruit = HeroFrame_Recruit;
    PlayerHub::on(PlayerHub::Clear::Recruit, [] { Recruit::Instance()->InitFirstData(); });
    PlayerHub::onValue([](int type) {
        if (type == HonorChanged) Recruit::Instance()->UpdateRecruitHonorValue();
    });
    struct Question {
        int action;
        Recruit::Draw draw;
        bool items, full;
    };
    constexpr Question questions[] = {{PayRecruit, Recruit::DrawOne, false, false},
                                      {PayRecruitAsItems, Recruit::DrawOne, true, false},
                                      {PayRecruitThree, Recruit::DrawThree, false, false},
                                      {PayRecruitThreeAsItems, Recruit::DrawThree, true, false},
                                      {PayRecruitFull, Recruit::DrawOne, false, true},
                                      {PayRecruitAsItemsFull, Recruit::DrawOne, true, true},
                                      {PayRecruitThreeFull, Recruit::DrawThree, false, true},
                                      {PayRecruitThreeAsItemsFull, Recruit::DrawThree, true, true},
                                      {PayLottery, Recruit::DrawTen, false, false},
                                      {PayLotteryAsItems, Recruit::DrawTen, true, false},
                                      {PayLotteryFull, Recruit::DrawTen, false, true},
                                      {PayLotteryAsItemsFull, Recruit::DrawTen, true, true},
                                      {PayLotteryReceipts, Recruit::DrawTen, false, false},
                                      {PayLotteryReceiptsAsItems, Recruit::DrawTen, true, false}};
    for (const Question& question : questions)
        PaidActions::on(question.action, [question](const PaidArgs&) {
            Recruit::Instance()->Confirmed(question.draw, question.items, question.full);
        });
}

void installTalents() {
    using Talents = HeroTalentRefreshFrame;
    Screens::add("HeroTalentRefreshFrame", [] { return Talents::Instance(); });
    Screens::add("RefreshOptionFrame", [] { return RefreshOptionFrame::Instance(); });
    PlayerHub::on(PlayerHub::Clear::TalentRefresh, [] { Talents::Instance()->InitFirstData(); });
    for (const bool full : {false, true})
        PaidActions::on(full ? PayTalentFull : PayTalent,
                        {.run = [=](const PaidArgs& a) { Talents::Instance()->Confirmed(full, a.ticked); },
                         .ticked = [=](const PaidArgs&) { return Talents::Instance()->isTicked(full); }});
    // The alerts bring the screen back first.
    const auto on = [](int alert, void (*act)(const AlertArgs&)) {
        Alerts::ok(alert, [act](const AlertArgs& a) {
            Talents::Instance()->ShowFrame();
            act(a);
        });
    };
    on(61, [](const AlertArgs& a) { Talents::Instance()->DoReqRefreshTalent(a[0]); });
    on(119, [](const AlertArgs& a) { Talents::Instance()->DoReqRefreshTalent(a[0]); });
    on(62, [](const AlertArgs&) { Talents::Instance()->DoReqRePlaceTalent(); });
    on(75, [](const AlertArgs&) { Talents::Instance()->DoReqUpgradeHeroTalent(); });
    // Tea.
    for (int tea : {51, 91}) CItemMgr::onUsed(tea, [] { Talents::Instance()->Asked(); });
    CItemMgr::onItem([](ItemInfo) { Talents::Instance()->UpdateRefreshBtn(); });
}

}  // namespace

void InstallHeroScreens() {
    installTalents();
    Screens::add("HeroFrame", [] { return HeroFrame::Instance(); });
    Screens::add("HeroHandleFrame", [] { return HeroHandleFrame::Instance(); });
    Screens::add("HeroPromotionFrame", [] { return HeroPromotionFrame::Instance(); });
    Screens::add("HeroFrame_Preference", [] { return HeroFrame_Preference::Instance(); });
    Screens::add("HeroFrame_Recruit", [] { return HeroFrame_Recruit::Instance(); });
    installRecruitment();
    PaidActions::on(PayHeroPromotion, [](const PaidArgs& a) { RequestUpgradeHeroStar(uint32_t(a[0])); });
    PaidActions::on(PayRevive, [](const PaidArgs& a) { RequestReviveHero(uint32_t(a[0])); });
    // Precious teachers, and precious books.
    Alerts::closeButton(14, [](const AlertArgs&) { HeroFrame::Instance()->ShowHeroDevour(); });
    Alerts::ok(14, [](const AlertArgs&) {
        HeroFrame::Instance()->ShowFrame();
        HeroFrame::Instance()->DevourHeros();
    });
    Alerts::ok(15, [](const AlertArgs&) {
        HeroHandleFrame::Instance()->ShowFrame();
        HeroHandleFrame::Instance()->DevourItemForHero();
    });
}
