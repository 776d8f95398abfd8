#include "Classes/Logic/Player/Player_Res.h"

#include <algorithm>

#include "Classes/Data/ItemTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Bag/BagScreens.h"
#include "Classes/UI/Common/TipFrames.h"

namespace {

int kindOf(int type) { return listedKind(ResourceKinds, type); }

}  // namespace

PlayerResource GetPlayerRes(int kind) {
    const Player* player = GetMainPlayer();
    switch (kind) {
        case 1: return {true, player->GetMoney(), player->GetMaxMoney()};
        case 2: return {true, player->GetCrystal(), player->GetMaxCrystal()};
        case 3: return {true, player->GetCredit()};
        case 4: return {true, player->GetHonorPoint(), 50'000'000};
        case 5: return {true, player->GetHeroClip()};
        case 6: return {true, player->GetMeritWealth(), 5'000'000};
        case 7: return {true, player->GetBlueEssence(), 50'000'000};
        case 8: return {true, player->GetRedEssence(), 50'000'000};
        case 9: return {true, player->GetConsumptiveScore(), 10'000'000};
        case 51: return {true, player->GetGuildIntegral()};
        default: return {};
    }
}

bool IsPlayerResEnough(int kind, int64_t amount) {
    const PlayerResource held = GetPlayerRes(kind);
    return !held.known || held.value >= (amount ? amount : 1);
}

bool IsPlayerResFull(int kind, int64_t amount) {
    const PlayerResource held = GetPlayerRes(kind);
    return !held.known || (held.cap >= 0 && held.value + (amount ? amount : 1) > held.cap);
}

int64_t GetPlayerResFullNum(int kind) {
    const PlayerResource held = GetPlayerRes(kind);
    return held.cap >= 0 ? held.room() : -1;
}

bool IsPlayerTypeResEnough(const TypeResInfo* cost) {
    if (!cost) return false;
    if (cost->type == RewardItem)
        return CItemMgr::Instance()->GetItemNumByID(uint16_t(cost->id)) >= cost->amount;
    return kindOf(cost->type) && IsPlayerResEnough(kindOf(cost->type), cost->amount);
}

bool IsPlayerRewardTypeResFull(int type, int64_t amount) {
    return kindOf(type) && IsPlayerResFull(kindOf(type), amount);
}

std::string GetResIco(int kind) {
    const PlayerResInfo* info = itemTables().GetPlayerResInfo(uint8_t(kind));
    return info ? info->Icon : std::string();
}

void ShowRewardPopInfo(const std::vector<int32_t>& reward, BaseFrame* frame) {
    auto value = [&](size_t i) { return i < reward.size() ? reward[i] : 0; };
    auto pop = [&](BaseFrame* tip) {
        if (frame) frame->SetPopFrame(tip);
    };
    const int type = value(0);
    if (type == RewardItem) {
        pop(ItemInfoPopFrame::Instance());
        ItemInfoPopFrame::Instance()->Show(reward.size() >= 4 ? value(3) : ItemInfoOwned, uint16_t(value(1)),
                                           uint16_t(value(2)), reward);
    } else if (type >= RewardHeroSoul && type <= RewardPet) {
        pop(TipPopFrame::Instance());
        const uint16_t count = type == RewardHero ? uint16_t(0) : uint16_t(value(2));
        TipPopFrame::Instance()->Show(type == RewardHeroSoul ? TipHeroChips
                                      : type == RewardHero   ? TipHero
                                                             : TipPet,
                                      uint16_t(value(1)), count);
    } else if (kindOf(type)) {
        pop(ResTipInfoPopFrame::Instance());
        ResTipInfoPopFrame::Instance()->Show(kindOf(type));
    }
}

Player_Res* Player_Res::Instance() {
    static Player_Res results;
    return &results;
}

void Player_Res::Server_RespHallowResRecycle(const Message& message) {
    struct MSG_RESP_HALLOWRESRECYCLE {  // 2911
        MsgHead head;
        uint32_t first, second;
        uint8_t result;
    };
    auto m = message.as<MSG_RESP_HALLOWRESRECYCLE>();
    if (m.result) return;
    say(34841);
    recycled = m.first;
    recycled2 = m.second;
    GetMainPlayer()->SetHallow(0, {});
    for (auto [id, hero] : GetMainPlayer()->GetHeroList()) hero->hallow = 0;
    if (Screens::isShown("HallowResRecycleFrame")) Screens::showAgain("HallowResRecycleFrame");
}

void InstallResources() {
    Player_Res* results = Player_Res::Instance();
    Messages::on(2911, [=](const Message& m) { results->Server_RespHallowResRecycle(m); });
    PlayerHub::on(PlayerHub::Clear::Resources, [=] { results->Clear(); });
    PlayerHub::on(PlayerHub::Snapshot::Resources, [=](const MSG_RESP_ROLEINFO& role) {
        results->recycled = role.resources496;
        results->recycled2 = role.resources504;
    });
    PlayerHub::on(PlayerHub::Snapshot::Hallows, [](const MSG_RESP_ROLEINFO& role) {
        const auto end = std::find(std::begin(role.hallows), std::end(role.hallows), 0);
        GetMainPlayer()->SetHallow(size_t(end - std::begin(role.hallows)), role.hallows);
    });
}
