#include "Classes/Logic/Player/Player_Res.h"

#include <algorithm>

#include "Classes/Data/ItemTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "Classes/Net/NetCenter/SandTableMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"

PlayerResource GetPlayerRes(int kind) {
    using namespace Resource;
    using SandTableRules::MostInk;
    const Player* player = GetMainPlayer();
    switch (kind) {
        case Coins: return {true, player->GetMoney(), player->GetMaxMoney()};
        case Dew: return {true, player->GetCrystal(), player->GetMaxCrystal()};
        case Sparks: return {true, player->GetCredit()};
        case Ribbons: return {true, player->GetHonorPoint(), MostRibbons};
        case Keepsakes: return {true, player->GetHeroClip()};
        case Thanks: return {true, player->GetMeritWealth(), MostThanks};
        case BlueInk: return {true, player->GetBlueEssence(), MostInk};
        case RedInk: return {true, player->GetRedEssence(), MostInk};
        case Receipts: return {true, player->GetConsumptiveScore(), MostReceipts};
        case GuildPoints: return {true, player->GetGuildIntegral()};
        default: return {};
    }
}

static int64_t atLeastOne(int64_t amount) { return amount ? amount : 1; }

bool IsPlayerResEnough(int kind, int64_t amount) {
    const PlayerResource held = GetPlayerRes(kind);
    return !held.known || held.value >= atLeastOne(amount);
}

bool IsPlayerResFull(int kind, int64_t amount) {
    const PlayerResource held = GetPlayerRes(kind);
    return !held.known || (held.cap >= 0 && held.value + atLeastOne(amount) > held.cap);
}

int64_t GetPlayerResFullNum(int kind) {
    const PlayerResource held = GetPlayerRes(kind);
    return held.cap >= 0 ? held.room() : -1;
}

bool IsPlayerRewardTypeResFull(int type, int64_t amount) {
    return kindOfResource(type) && IsPlayerResFull(kindOfResource(type), amount);
}

std::string GetResIco(int kind) {
    const PlayerResInfo* info = itemTables().GetPlayerResInfo(uint8_t(kind));
    return info ? info->Icon : std::string();
}

Player_Res* Player_Res::Instance() {
    static Player_Res resources;
    return &resources;
}

void Player_Res::Server_RespHallowResRecycle(const MSG_RESP_HALLOWRESRECYCLE& m) {
    if (m.result) return;
    say(Texts::NowYours);
    recycled = m.first;
    GetMainPlayer()->SetHallow(0, nullptr);
    for (auto [id, hero] : GetMainPlayer()->GetHeroList()) hero->hallow = 0;
    if (Screens::isShown("HallowResRecycleFrame")) Screens::showAgain("HallowResRecycleFrame");
}

void InstallResources() {
    Player_Res* resources = Player_Res::Instance();
    Messages::on(*resources, &Player_Res::Server_RespHallowResRecycle);
    PlayerHub::on(PlayerHub::Clear::Resources, [=] { resources->Clear(); });
    PlayerHub::on(PlayerHub::Snapshot::Resources,
                  [=](const MSG_RESP_ROLEINFO& role) { resources->recycled = role.recycledMerit; });
    PlayerHub::on(PlayerHub::Snapshot::Hallows, [](const MSG_RESP_ROLEINFO& role) {
        const auto end = std::find(std::begin(role.hallows), std::end(role.hallows), 0);
        GetMainPlayer()->SetHallow(size_t(end - std::begin(role.hallows)), role.hallows);
    });
}
