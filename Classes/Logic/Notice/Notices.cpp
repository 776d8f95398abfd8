#include "Classes/Logic/Notice/Notices.h"

#include <algorithm>
#include <array>
#include <utility>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/Heroes.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Notice/ScrollingNotices.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/Start/InfoFeeds.h"
#include "Classes/Logic/Start/StartNews.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/BuildSettings.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "engine/base/FormatText.h"
#include "engine/base/Log.h"

PerAccount<Notices> playerNotices{PlayerHub::Clear::Notices};

using engine::formatText;

namespace {

enum : uint32_t {
    TextGiftOfTokens = 1912,
    TextGiftOfCoins = 31343,
    TextGiftOfRibbons = 31344,
    TextGiftOfDew = 31345,
    TextGiftOfSparks = 31346,
    TextGiftOfKeepsakes = 31347,
    TextHeroMovesIn = 31348,
    TextGiftOfPledges = 31349,
    TextGiftOfThanks = 34293,
    TextGiftOfRedInk = 34541,
    TextGiftOfClubPoints = 34542,
    TextGiftOfBlueInk = 34543,
    TextKeepsakesOf = 34749,
    TextPatternsFor = 34753
};

using Gift = MSG_RESP_PRESENTATIONNOTIFY;

std::array<std::function<bool()>, Notices::StepCount>& steps() {
    static std::array<std::function<bool()>, Notices::StepCount> all;
    return all;
}

std::function<void()>& afterSteps() {
    static std::function<void()> checked = [] {};
    return checked;
}

// A text with a hero's name and an amount. Empty for unknown heroes.
std::string heroText(uint32_t text, uint32_t kind, int32_t amount) {
    const T_HeroInfo* hero = heroTables().GetHeroInfo(uint16_t(kind));
    return hero ? formatText(GetTextInfo(text), GetTextInfo(uint32_t(hero->NameID)), amount) : "";
}

// The text for a gift. Empty for kinds without a text, and for unknown heroes.
std::string giftText(const Gift& gift) {
    const auto amount = [&](uint32_t text) { return formatText(GetTextInfo(text), gift.value); };
    switch (Gift::Kind(gift.kind)) {
        case Gift::Coins: return amount(TextGiftOfCoins);
        case Gift::Ribbons: return amount(TextGiftOfRibbons);
        case Gift::Dew: return amount(TextGiftOfDew);
        case Gift::Sparks: return amount(TextGiftOfSparks);
        case Gift::Keepsakes: return amount(TextGiftOfKeepsakes);
        // Here `value` is the hero's kind. The text contains no amount.
        case Gift::NewHero: return heroText(TextHeroMovesIn, uint32_t(gift.value), gift.value);
        case Gift::Pledges: return amount(TextGiftOfPledges);
        case Gift::Thanks: return amount(TextGiftOfThanks);
        case Gift::BlueInk: return amount(TextGiftOfBlueInk);
        case Gift::RedInk: return amount(TextGiftOfRedInk);
        case Gift::ClubPoints: return amount(TextGiftOfClubPoints);
        case Gift::HeroKeepsakes: return heroText(TextKeepsakesOf, gift.hero, gift.value);
        case Gift::SkinKeepsakes: return heroText(TextPatternsFor, gift.hero, gift.value);
        case Gift::TownTokens: return amount(TextGiftOfTokens);
        case Gift::Unseen: break;
    }
    return {};
}

bool showBulletin() {
    const std::string text = GameLogic::Instance()->TakeBulletin();
    if (text.empty()) return false;
    StartNews::announced(AnnounceBulletin, text);
    return true;
}

// Opens the partner's web page with events, once in each run of the program.
bool showPartnerPage() {
    static bool seen = false;
    if (!IsVelmoraVersion() || std::exchange(seen, true)) return false;
    constexpr uint32_t day = 86'400;
    const uint32_t secondOfDay = GetMainPlayer()->GetServerTime() % day;
    PlatformImpl::getInstance()->OpenGrowserSkip(formatText("%s/cp/act/a20140221ingame/index.html?rnd_t=%d",
                                                            buildText("partnerActivities"), secondOfDay));
    return true;
}

}  // namespace

bool Notices::open(const char* screen) {
    if (!Screens::get(screen)) return false;
    Screens::show(screen);
    return Screens::isShown(screen);
}

void Notices::on(Step step, std::function<bool()> show) { steps()[step] = std::move(show); }

void Notices::onChecked(std::function<void()> checked) { afterSteps() = std::move(checked); }

bool Notices::mayFollow() const {
    return m_mayFollow && StepManager::isMainCity() && !Screens::isWindowOpen();
}

void Notices::CheckNotify() {
    if (StepManager::Instance()->IsRunning()) m_mayFollow = false;
    if (g_bKeepQuiet || StepManager::Instance()->IsRunning() || Screens::isWindowOpen() ||
        !StepManager::isMainCity() || GetMainPlayer()->GetBattleRequest())
        return;
    // Nothing opens while the player places a new building.
    if (SceneManager::GetInstance()->GetSelfScene()->GetTestAddNode()) return;
    m_mayFollow = std::ranges::any_of(steps(), [](const auto& show) { return show && show(); });
    afterSteps()();
}

void Notices::tell(std::function<void()> show, std::initializer_list<const char*> askedIn) {
    const bool isInBattle = gameState(GameLogic::Instance()->GetState()).battle != BattleKind::None;
    const bool waitsForBattleOrVisit = GetMainPlayer()->GetBattleRequest();
    const bool isBusy =
        Screens::isWindowOpen() || SceneManager::GetInstance()->GetSelfScene()->GetTestAddNode();
    const bool isElsewhere = askedIn.size() && isBusy && std::ranges::none_of(askedIn, Screens::isShown);
    if (isInBattle || waitsForBattleOrVisit || isElsewhere)
        m_delayed.push_back({std::move(show), askedIn});
    else
        show();
}

bool Notices::showDelayed(bool whereAsked) {
    const auto mayShow = [=](const Waiting& one) {
        return !whereAsked || std::ranges::any_of(one.askedIn, Screens::isShown);
    };
    const auto found = std::ranges::find_if(m_delayed, mayShow);
    if (found == m_delayed.end()) return false;
    const auto show = std::move(found->show);
    m_delayed.erase(found);
    show();
    return true;
}

void Notices::Server_RespPresentationNotify(const MSG_RESP_PRESENTATIONNOTIFY& gift) {
    if (gift.kind == gift.Unseen || gift.value <= 0) return;
    m_gifts.push_back(gift);
    CheckNotify();
}

void Notices::Server_RespChargeSucceedToPlayer(const MSG_RESP_CHARGESUCCEED& m) {
    m_charges.push_back(m.sparks);
    CheckNotify();
    NC::Notify(NC::Purchased, m.revenue, m.sparks);
}

bool Notices::showGift() {
    while (!m_gifts.empty()) {
        const Gift gift = m_gifts.front();
        m_gifts.pop_front();
        const std::string text = giftText(gift);
        if (text.empty()) {
            engine::log("gifts: no words for kind %d, value %d", gift.kind, gift.value);
            continue;
        }
        Alerts::ask(AlertOwnText);
        Alerts::setTip(text);
        return true;
    }
    return false;
}

bool Notices::showCharge() {
    if (m_charges.empty()) return false;
    const int32_t sparks = m_charges.front();
    m_charges.pop_front();
    Alerts::ask(AlertSparksArrived, {sparks});
    return true;
}

void InstallNotices() {
    webPageClosed.listen([] { playerNotices->CheckNotify(); });
    Player* player = GetMainPlayer();
    Messages::on(*playerNotices, &Notices::Server_RespChargeSucceedToPlayer);
    Messages::on(*playerNotices, &Notices::Server_RespPresentationNotify);
    Messages::on(*scrollingNotices, &ScrollingNotices::Server_RespNotice);
    Messages::on(*scrollingNotices, &ScrollingNotices::Server_RespDelNotice);
    PlayerHub::on(PlayerHub::Tick::Notices, [=](float) {
        scrollingNotices->_noticeUpdate();
        // Also checks for windows that waited for a battle which didn't take place.
        if (playerNotices->m_delayed.empty() || player->GetBattleRequest()) return;
        constexpr bool whereAsked = true;
        if (StepManager::isMainCity()) playerNotices->showDelayed(whereAsked);
        g_bDoCheckNotify = true;
    });
    PlayerHub::on(PlayerHub::Snapshot::Presentation, [=](const MSG_RESP_ROLEINFO& role) {
        if (role.presentation > 0)
            playerNotices->Server_RespPresentationNotify({.head = {},
                                                          .kind = role.presentationKind,
                                                          .spare = {},
                                                          .value = role.presentation,
                                                          .hero = 0});
    });

    Notices::on(Notices::Agreement, [=] {
        return !IsVelmoraVersion() && player->noticeVersion != 0 && Notices::open("NoticeVersionFrame");
    });
    Notices::on(Notices::Bulletin, showBulletin);
    Notices::on(Notices::Events,
                [] { return InfoFeeds::Instance()->TakeEventPage() && Notices::open("ActivityExFrame"); });
    Notices::on(Notices::PartnerPage, showPartnerPage);
    Notices::on(Notices::Gifts, [] { return playerNotices->showGift(); });
    Notices::on(Notices::Delayed, [] { return playerNotices->showDelayed(); });
    Notices::on(Notices::Charges, [] { return playerNotices->showCharge(); });
}
