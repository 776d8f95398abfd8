// Installs the screens of the guild's hill.
#include "Classes/Data/GameStates.h"
#include "Classes/Data/GuildTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/GameStateMgr.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/GuildDomain/ConsortiaPlayer.h"
#include "Classes/Logic/GuildDomain/GuildDomain.h"
#include "Classes/Logic/GuildDomain/GuildShop.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/scene/ConsortiaScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/GuildDomainMessages.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/Platform/device/StageHub.h"
#include "Classes/UI/Bag/ItemBatchBuyPopFrame.h"
#include "Classes/UI/Battle/BattleFrame.h"
#include "Classes/UI/Common/ExitFrame.h"
#include "Classes/UI/GuildDomain/CD_BuildingFrame.h"
#include "Classes/UI/GuildDomain/CD_BuildingShopFrame.h"
#include "Classes/UI/GuildDomain/CD_GuildDefendBattleFrame.h"
#include "Classes/UI/GuildDomain/CD_GuildDefendFrame.h"
#include "Classes/UI/GuildDomain/CD_HeroFrame.h"
#include "Classes/UI/GuildDomain/CD_HeroPromotionFrame.h"
#include "Classes/UI/GuildDomain/CD_HeroRecruitFrame.h"
#include "Classes/UI/GuildDomain/CD_HeroSiteFrame.h"
#include "Classes/UI/GuildDomain/CD_MainFrame.h"
#include "Classes/UI/GuildDomain/ConsortiaResearchFrame.h"
#include "Classes/UI/GuildDomain/ConsortiaShopFrame.h"
#include "Classes/UI/GuildDomain/ConsortiaWelfareHelpFrame.h"
#include "Classes/UI/GuildDomain/ConsortiaWelfareHouseFrame.h"
#include "Classes/UI/GuildDomain/ConsortiaWelfareRankFrame.h"
#include "Classes/UI/GuildDomain/ConsortiaWelfareRedRecordFrame.h"
#include "engine/base/FormatText.h"

namespace {

// Tells the player what he has got from the welfare house, or why he gets nothing.
void tellGain(const MSG_RESP_DOMAIN_GAINWELFARE& m) {
    enum : uint32_t { TextFound = 115037, TextHadIt = 115040, TextAllTaken = 115054 };
    using Answer = MSG_RESP_DOMAIN_GAINWELFARE;
    switch (Answer::Result(m.result)) {
        case Answer::Done:
            if (m.kind != WelfareRedPacket) return say(TextAllTaken);
            return say(engine::formatText(GetTextInfo(TextFound), int(m.amount)));
        case Answer::HadIt: return say(TextHadIt);
        case Answer::BagFull: return say(Texts::BagTooFull);
        case Answer::Gone:
        case Answer::AlsoGone: return say(TextAllTaken);
    }
}

void installWelfare() {
    Screens::add("ConsortiaWelfareHouseFrame", [] { return ConsortiaWelfareHouseFrame::Instance(); });
    Screens::add("ConsortiaWelfareHelpFrame", [] { return ConsortiaWelfareHelpFrame::Instance(); });
    Screens::add("ConsortiaWelfareRankFrame", [] { return ConsortiaWelfareRankFrame::Instance(); });
    Screens::add("ConsortiaWelfareRedRecordFrame", [] { return ConsortiaWelfareRedRecordFrame::Instance(); });
    constexpr int glint = 128, largeGlint = 129;
    City::addIcon({.name = "DomainBoxCanvas",
                   .picture = "ui/res/main/chest.png",
                   .open = [] { Screens::show("ConsortiaWelfareHouseFrame"); },
                   .state = [] { return CityIcon{.shown = playerDomain->hasNews()}; },
                   .glints = {glint, largeGlint}});
    City::addIcon(
        {.name = "ConsortiaSalaryCanvas",
         .picture = "ui/res/main/pay.png",
         .open = [] { Screens::show("ConsortiaWelfareHouseFrame", {.tab = WelfareTabSalary}); },
         .state = [] { return CityIcon{.shown = playerDomain->salaryWaits() && !playerDomain->hasNews()}; },
         .glints = {glint}});
    static const auto house = [] { return ConsortiaWelfareHouseFrame::Instance(); };
    Messages::on<MSG_RESP_DOMAIN_GUILDCHEST>([](auto& m) { house()->chests.ShowBoxList(m); });
    Messages::on<MSG_RESP_DOMAIN_REDPACKET>([](auto& m) {
        house()->gifts.ShowRedPacketList(m);
        ConsortiaWelfareRedRecordFrame::Instance()->ask();
    });
    Messages::on<MSG_RESP_DOMAIN_GAINWELFARE>([](auto& m) {
        tellGain(m);
        house()->RespDomainGainWelfare(m);
    });
    Messages::on(*ConsortiaWelfareRedRecordFrame::Instance(),
                 &ConsortiaWelfareRedRecordFrame::RespDomainRedPacketRecord);
    Messages::on<MSG_RESP_DOMAIN_CHEST_RANK>([](auto& m) {
        ConsortiaWelfareRankFrame::Instance()->RespTerritoryConsortiaRank(m);
        house()->chests.showMakers(m);
    });
    Messages::on<MSG_RESP_DOMAIN_BROADCAST>([](auto& m) {
        playerDomain->markNews();
        house()->chests.RespDomainBroadcast(m);
    });
    constexpr uint16_t somethingWaits = 3529;  // a chest or a gift
    Messages::on(somethingWaits, [] {
        playerDomain->markNews();
        house()->RespWorldServerDomainInfo();
    });
    Messages::on<MSG_RESP_GUILD_SALARY_INFO>([](auto& m) {
        playerDomain->Server_RespDomainGuildSalaryInfo(m);
        house()->pay.RespGuildSalaryInfo(m);
    });
    Messages::on<MSG_RESP_GUILD_SALARY_REWARD>(
        [](auto& m) { house()->pay.RespGuildSalaryReward(m.result == 0); });
}

void installGuildHeroes() {
    Screens::add("CD_HeroFrame", [] { return CD_HeroFrame::Instance(); });
    Screens::add("CD_HeroPromotionFrame", [] { return CD_HeroPromotionFrame::Instance(); });
    Screens::add("CD_HeroRecruitFrame", [] { return CD_HeroRecruitFrame::Instance(); });
    Screens::add("CD_HeroSiteFrame", [] { return CD_HeroSiteFrame::Instance(); });
    Messages::on<MSG_RESP_GUILD_DONATE>([](auto& m) {
        if (m.result) return;
        say(Texts::ThankYou);
        CD_HeroFrame::Instance()->RespGuildDonate(m);
    });
    Alerts::ok(AlertGuildHeroNeedsStar, [](uint32_t hero) {
        CD_HeroFrame::Instance()->ShowHeroDonate(hero, DonateStar);
        return true;  // the calling screen is shown again
    });
    Alerts::ok(AlertGuildHeroNeedsLeader, [](uint32_t hero) {
        CD_HeroPromotionFrame::Instance()->Show(hero);
        return true;  // the calling screen is shown again
    });
    for (int question : {AlertGuildHeroNeedsStar, AlertGuildHeroNeedsLeader})
        Alerts::closeButton(question, [](uint32_t hero) { CD_HeroFrame::Instance()->ShowHeroInfo(hero); });
}

void installDefence() {
    Screens::add("CD_GuildDefendFrame", [] { return CD_GuildDefendFrame::Instance(); });
    Screens::add("CD_GuildDefendBattleFrame", [] { return CD_GuildDefendBattleFrame::Instance(); });
    StageHub::get().reports.push_back("CD_GuildDefendBattleFrame");
    BattleHub::get().screens.push_back(CD_GuildDefendBattleFrame::Instance());
    PlayerHub::onRefreshUI([](float seconds) { CD_GuildDefendBattleFrame::Instance()->Update(seconds); });
    BattleHub::get().modes[StateGuildDefend].finishAttack = [] {
        CD_GuildDefendBattleFrame::Instance()->RequestFinishBattle();
    };
    // After a night or its video, opens the window with the rewards, and requests the guild's record.
    GameStateMgr::onPop([](int left, int entered) {
        if (left != StateGuildDefend || entered != StateGuildDomain || !Guild::isMember()) return;
        CD_GuildDefendFrame* nights = CD_GuildDefendFrame::Instance();
        if (nights->IsShow())
            RequestConsortiaMySelf();
        else
            nights->Show();
    });
    GuildDefence::replayStarted.listen(
        [](bool plays) { CD_GuildDefendFrame::Instance()->ReplayBack(plays); });
    Rankings::on(RankGuildDefence,
                 [](const MSG_RESP_RANKINFO& page) { CD_GuildDefendFrame::Instance()->AppendItem(page); });
}

// While the hill is attacked, its signpost invites all members to watch.
void markNights() {
    constexpr uint32_t textWatch = 34244, textNight = 992515;
    if (auto* hill = SceneManager::GetInstance()->FindScene<ConsortiaScene>(SceneKind::Guild))
        hill->markPost(Guild::isNightOn() ? textWatch : textNight);
}

// Each screen updates itself only while it is shown. `CD_BuildingShopFrame` always updates the number on the
// button that opens it.
void followMap() {
    static const auto main = [] { return CD_MainFrame::Instance(); };
    using Hill = ConsortiaPlayer;
    Hill::opened.listen([] {
        CD_BuildingShopFrame::Instance()->RefreshBuildNum();
        markNights();
    });
    Hill::guildChanged.listen([] {
        markNights();
        main()->Refresh();
        CD_BuildingShopFrame::Instance()->Refresh();
        CD_GuildDefendFrame::Instance()->Refresh();
        CD_HeroRecruitFrame::Instance()->Refresh();
    });
    Hill::houseChanged.listen([](int32_t house) {
        CD_BuildingFrame::Instance()->Reflash(house);
        CD_BuildingShopFrame::Instance()->Refresh();
        CD_HeroSiteFrame::Instance()->Refresh();
    });
    Hill::choiceChanged.listen([](bool animated) { main()->RefreshTipBtn(animated); });
    Hill::guildHeroChanged.listen([] {
        CD_HeroFrame::Instance()->Refresh();
        CD_HeroRecruitFrame::Instance()->Refresh();
        CD_HeroPromotionFrame::Instance()->RespUpgradeHeroStar();
    });
    Hill::sitesChanged.listen([] { CD_HeroSiteFrame::Instance()->Refresh(); });
    Hill::ticked.listen([] {
        ConsortiaResearchFrame::Instance()->Update();
        main()->Update();
        CD_HeroFrame::Instance()->Update();
    });
}

void followData() {
    PlayerHub::on(PlayerHub::Tick::GuildDomain, [](float seconds) {
        playerDomain->_updateDomain(seconds);
        ConsortiaWelfareHouseFrame::Instance()->Update(seconds);
    });
    GuildDomain::buffsChanged.listen([] { ConsortiaResearchFrame::Instance()->Refresh(); });
    GuildDomain::buffRaised.listen(
        [](int32_t buff) { ConsortiaResearchFrame::Instance()->RespDomainBuffUpgrade(buff); });
    GuildDomain::battleBuffsChanged.listen([] {
        if (BattleFrame::Instance()->IsShow()) BattleFrame::Instance()->_initConsortiaBuff();
    });
    GuildPurchases::changed.listen([] { ConsortiaShopFrame::Instance()->RespGuildShopBuy(); });
}

// Lets a player buy buffs for himself, with his own pledges.
void installBuffs() {
    const auto buyOrCancel = [](int32_t buff, int32_t action) {
        RequestDomainBuyBuffer(buff, DomainBuffAction(action));
    };
    const auto question = [](int32_t id) -> PaidQuestion {
        constexpr uint32_t textBuy = 115042;
        const T_BuffInfo* buff = guildTables().GetBuffInfo(id);
        if (!buff) return {};
        return engine::formatText(GetTextInfo(textBuy), GetTextInfo(uint32_t(buff->NameID)));
    };
    PaidActions::on(PayGuildDomainBuff, {.run = buyOrCancel, .question = question});
    Alerts::ok(AlertCancelGuildBuff, [=](int32_t buff, int32_t action) {
        buyOrCancel(buff, action);
        return true;  // the calling screen is shown again
    });
}

void installPurchases() {
    // Goods of the guild's shop can also be bought in other windows.
    ItemBatchBuyPopFrame::onGuildShop([](uint16_t good, int count) {
        RequestGuildShopBuy(Guild::record().guildId, good, uint16_t(count));
    });
    PaidActions::on(PayGuildDomainBuild, [](int32_t kind, int32_t building, uint16_t column, uint16_t row) {
        constexpr int orderedSound = 159;
        RequestDomainCreateBuild(kind, building, column, row);
        AudioManager::Instance()->PlayEffect(orderedSound);
    });
    installBuffs();
    ExitFrame::onOk(AskRaiseBuff, [](const ExitFrame::Values& values) {
        if (!values.empty() && Guild::HaveConsortiaAuthority(ConsortiaOpt::RaiseBuffs))
            RequestDomainBuffUpgrade(int32_t(values[0]));
    });
}

void installRecruitment() {
    const auto recruit = [](uint16_t hero) {
        const T_HeroInfo* kind = heroTables().GetHeroInfo(hero);
        if (kind) RequestGuildHeroChange(kind->Mark);
        return kind != nullptr;
    };
    const auto question = [](uint16_t hero) -> PaidQuestion {
        constexpr uint32_t textInvite = 115097;
        const T_HeroInfo* kind = heroTables().GetHeroInfo(hero);
        if (!kind) return {};
        return engine::formatText(GetTextInfo(textInvite), GetTextInfo(uint32_t(kind->NameID)));
    };
    PaidActions::on(PayGuildHero, {.run = recruit, .question = question});
}

}  // namespace

void InstallGuildDomainScreens() {
    followMap();
    followData();
    installDefence();
    installGuildHeroes();
    installWelfare();
    Screens::add("CD_MainFrame", [] { return CD_MainFrame::Instance(); });
    Screens::add("CD_BuildingFrame", [] { return CD_BuildingFrame::Instance(); });
    Screens::add("CD_BuildingShopFrame", [] { return CD_BuildingShopFrame::Instance(); });
    Screens::add("ConsortiaResearchFrame", [] { return ConsortiaResearchFrame::Instance(); });
    Screens::add("ConsortiaShopFrame", [] { return ConsortiaShopFrame::Instance(); });
    installPurchases();
    installRecruitment();
}
