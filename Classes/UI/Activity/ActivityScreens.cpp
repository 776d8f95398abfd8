// Installs the events of a season: their messages, screens and payments.
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Activity/ActivityPages.h"
#include "Classes/UI/Activity/BingoFrame.h"
#include "Classes/UI/Activity/LuckMallFrame.h"
#include "Classes/UI/Activity/SmashEggFrame.h"
#include "Classes/UI/Activity/SmashEggRewardFrame.h"
#include "Classes/UI/Activity/TreasureFrame.h"
#include "Classes/UI/Activity/TruntableFrame.h"
#include "engine/base/Log.h"

namespace {

// The games that have a screen of their own.
const std::vector<ActivityGameFrame*>& games() {
    static const std::vector<ActivityGameFrame*> all = {TruntableFrame::Instance(), BingoFrame::Instance(),
                                                        SmashEggFrame::Instance(), TreasureFrame::Instance(),
                                                        LuckMallFrame::Instance()};
    return all;
}

// Seconds until a game's next free draw, free discount or new draws; nothing if it has none.
template <class Info>
std::optional<uint32_t> nextIn(const Info& info) {
    if constexpr (requires { info.hasFree; }) {
        if (info.hasFree != 1) return {};
        return info.nextFree;
    } else if constexpr (requires { info.nextFree; }) {
        return info.nextFree;
    } else if constexpr (requires { info.nextDraws; }) {
        return info.nextDraws;
    }
    return {};
}

// Stores a game's record, and shows it.
template <class Info>
void respInfo(const Info& info) {
    if (eventHasEnded(info.status)) return page().end(info.mark);
    if (!activities->keep(info)) return engine::log("events: no such game, mark %d", info.mark);
    activities->SetAcTime(info.mark, info.seconds);
    if (const auto next = nextIn(info)) activities->setNext(info.mark, *next);
    page().SetHitFlag(ActivityEntry, info.mark, info.seen);
    page().recordChanged(info.mark);
    for (ActivityGameFrame* game : games())
        if (game->IsShow() && game->mark() == info.mark) game->recordCame();
}

template <class... Infos>
void handleInfos() {
    (Messages::on<Infos>([](auto& info) { respInfo(info); }), ...);
}

// Stores messages that belong to a game, beside the game's record.
template <class... Records>
void handleExtras() {
    (Messages::on<Records>([](auto& record) {
         if (activities->keep(record)) page().recordChanged(record.mark);
     }),
     ...);
}

// Stores the long texts of the games. Each game sends them with a message number of its own.
template <class Content>
void handleTexts(std::initializer_list<Number<Content>> ids) {
    for (Number<Content> id : ids)
        Messages::on<Content>(id, [](const Content& m) {
            activities->addContent(m.mark, m.text, m.part);
            if (m.part >= LastPart) page().recordChanged(m.mark);
        });
}

// Stores lists that all games of a kind share.
template <class... Lists>
void handleLists() {
    (Messages::on<Lists>([](auto& list) {
         activities->keepList(list);
         for (ActivityGameFrame* game : games()) game->Reflash();
     }),
     ...);
}

void respCoins(const MSG_CHARGESERVER_UPDATE_ACCOINS& message) {
    activities->setCoins(message.coins);
    for (ActivityGameFrame* game : games()) game->Reflash();
    page().recordChanged(activities->selectedMark);
}

template <class Screen>
void add(const char* name) {
    Screens::add(name, [] { return Screen::Instance(); });
}

void installMessages() {
    Messages::on<MSG_RESP_AC_INFO>([](auto& m) { page().Server_RespAcInfo(m); });
    Messages::on<MSG_RESP_AC_OUTLINE>([](auto& m) { page().Server_RespAcOutline(m); });
    Messages::on<MSG_RESP_AC_TAG_NOTICE>([](auto& m) { page().Server_RespAcNotice(m); });
    Messages::on<MSG_RESP_AC_NOTICE_GAIN>([](auto& m) { page().Server_RespAcNotticeReward(m); });
    Messages::on<MSG_CHARGESERVER_UPDATE_ACCOINS>(respCoins);
    handleTexts<MSG_RESP_AC_CONTENT>({6055, 6061, 6063, 6077, 6082, 6088});
    handleTexts<MSG_RESP_AC_CONTENT_SHORT>({6098, 6112});
    handleLists<MSG_RESP_AC_TAG_TRUNTABLE_COUNTREWARD, MSG_RESP_AC_TAG_TRUNTABLE_GRIDREWARD,
                MSG_RESP_AC_TAG_BINGO_GRIDREWARD, MSG_RESP_AC_TAG_SMASHEGG_REWARD,
                MSG_RESP_AC_TAG_TREASURE_REWARD, MSG_RESP_AC_TAG_LUCKMALL_REWARD>();

    handleInfos<MSG_RESP_AC_TAG_TRUNTABLE_INFO, MSG_RESP_AC_TAG_HERO_INFO, MSG_RESP_AC_TAG_BINGO_INFO,
                MSG_RESP_AC_TAG_SMASHEGG_INFO, MSG_RESP_AC_TAG_SAVINGBANK_INFO, MSG_RESP_AC_TAG_TREASURE_INFO,
                MSG_RESP_AC_TAG_LUCKMALL_INFO, MSG_RESP_AC_TAG_FREELOTTERY_INFO>();
    handleExtras<MSG_RESP_AC_TAG_TREASURE_TEXT, MSG_RESP_AC_TAG_SAVINGBANK_REWARD_INFO,
                 MSG_RESP_AC_TAG_FREELOTTERY_REWARD>();

    Messages::on(*TruntableFrame::Instance(), &TruntableFrame::Server_RespAcTruntableBegin);
    Messages::on(*TruntableFrame::Instance(), &TruntableFrame::Server_RespAcTruntableGain);
    Messages::on(*BingoFrame::Instance(), &BingoFrame::Server_RespAcBingoSign);
    Messages::on(*BingoFrame::Instance(), &BingoFrame::Server_RespAcBingoGain);
    Messages::on(*SmashEggFrame::Instance(), &SmashEggFrame::Server_RespAcSmashEggBegin);
    Messages::on(*TreasureFrame::Instance(), &TreasureFrame::Server_RespAcTreasureBegin);
    Messages::on(*LuckMallFrame::Instance(), &LuckMallFrame::Server_RespAcLuckMallReflash);
    Messages::on(*LuckMallFrame::Instance(), &LuckMallFrame::Server_RespAcLuckMallBuy);
}

}  // namespace

void InstallActivities() {
    add<ActivityExFrame>("ActivityExFrame");
    add<TruntableFrame>("TruntableFrame");
    add<BingoFrame>("BingoFrame");
    add<SmashEggFrame>("SmashEggFrame");
    add<SmashEggRewardFrame>("SmashEggRewardFrame");
    add<TreasureFrame>("TreasureFrame");
    add<LuckMallFrame>("LuckMallFrame");
    installMessages();
    InstallActivityPanels();

    City::addIcon({.name = "NewActivityExCanvas",
                   .picture = "ui/res/main/firework.png",
                   .open = [] { Screens::show("ActivityExFrame"); },
                   .state = [] { return CityIcon{.shown = true}; },
                   .glints = {179, 181},
                   .stay = StaysAlways});
    PlayerHub::onRefreshUI([](float seconds) {
        activities->Update(seconds);
        page().Update();
        for (ActivityGameFrame* game : games()) game->Update();
    });
    PaidActions::on(PayTreasure, [](uint8_t mark, uint8_t draws) { RequestAcTreasureBegin(mark, draws); });
    PaidActions::on(PayLuckyMall,
                    [](int /*price*/, uint8_t mark, uint8_t goods) { RequestAcLuckMallBuy(mark, goods); });
    Alerts::ok(AlertNewGoods, [](const AlertArgs&) {
        LuckMallFrame::Instance()->ShowFrame();
        LuckMallFrame::Instance()->DoRequestAcLuckMallReflash();
    });
    Alerts::ok(AlertTakePrize, [](uint8_t mark) {
        constexpr bool later = false;  // takes the prize at once
        RequestAcFreeLotteryGain(mark, later);
        return true;  // true: the page of events is shown again
    });
}
