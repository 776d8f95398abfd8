// Handles messages about the player, such as his name, single values, the new day and invitations.
#include <algorithm>
#include <cstddef>

#include "Classes/Logic/Owner/ChoosePlayer.h"
#include "Classes/Logic/Player/Invitations.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerNews.h"
#include "Classes/Logic/Player/SceneSkins.h"
#include "Classes/Logic/Start/Start.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"

namespace {

constexpr uint32_t TextBadName = 71, TextNameTaken = 552, TextNameTooLong = 553, TextFineName = 34751;

// Messages whose records don't say their number.
enum : uint16_t {
    ToTeamDungeon = 2616,  // a `RoomInvitation`
    ToTeamDefence = 2717,  // likewise
    PartnerCurrency = 4002,
    PartnerGifts = 5056,
};

void RespRoleInfo(const MSG_RESP_ROLEINFO& role) {
    // Shorter messages lack the id of the player that they describe.
    constexpr size_t shortest = offsetof(MSG_RESP_ROLEINFO, userId) + sizeof role.userId;
    if (role.head.length >= shortest) GetMainPlayer()->Server_RespRoleInfo(role);
}

void setName(const std::string& name) {
    GetMainPlayer()->SetName(name);
    Screens::close("CreateRoleFrame", true);
    PlayerNews::named();
}

void RespCreateRole(const MSG_RESP_CREATEROLE& m) {
    switch (m.result) {
        case NameAccepted: return setName(text(m.name));
        case NameTooLong: return say(TextNameTooLong);
        case NameTaken: return say(TextNameTaken);
        default: return say(TextBadName);
    }
}

void RespRename(const MSG_RESP_RENAME& m) {
    constexpr uint8_t lastRefusal = 6;  // numbers above it mean nothing, and are ignored
    if (m.result > lastRefusal) return;
    if (m.result != NameAccepted) return say(TextBadName);
    setName(text(m.name));
    say(TextFineName);
}

void RespUpdateMoney(const MSG_RESP_UPDATEMONEY& m) {
    Player* player = GetMainPlayer();
    switch (AmountKind(m.kind)) {
        case AmountOfCoins: return player->UpdateMoney(m.value);
        case AmountOfRibbons: return player->SetHonorPoint(uint32_t(m.value));
        case AmountOfDew: return player->UpdateCrystal(m.value);
        case AmountOfSparks: return player->SetCredit(m.value);
        case AmountOfPower: {
            const int64_t change = int64_t(m.value) - player->GetBattlePower();
            const int gain = int(std::clamp<int64_t>(change, INT32_MIN, INT32_MAX));
            player->SetBattlePower(uint32_t(m.value));
            return PlayerNews::battlePowerAdded(gain);
        }
        case AmountOfKeepsakes: player->SetHeroClip(m.value); return PlayerNews::heroClipsChanged();
        case AmountOfPledges: return player->SetConsortiaWealth(m.value);
        case AmountOfThanks: player->SetMeritWealth(m.value); return PlayerNews::meritChanged();
        case AmountOfBlueInk: return player->SetBlueEssence(uint32_t(m.value));
        case AmountOfReceipts:
            player->SetConsumptiveScore(uint32_t(m.value));
            return PlayerNews::scoreChanged();
        case AmountOfRedInk: return player->SetRedEssence(uint32_t(m.value));
        case AmountOfGuildPoints: return player->SetGuildIntegral(m.value);
    }
}

// The message contains the skins of the player's own map, or the skin of another player's town.
void RespSceneSkinInfo(const MSG_RESP_SCENESKININFO& m) {
    const bool isOwn = m.userId == 0 || m.userId == GetMainPlayer()->GetUserId();
    if (isOwn)
        sceneSkins->Server_RespSceneSkinInfo(m);
    else
        ChoosePlayer::Instance()->SetSceneSkinId(m.current);
}

}  // namespace

void InstallPlayerReplies() {
    Messages::on<MSG_RESP_ROLEINFO>(RespRoleInfo);
    Messages::on<MSG_RESP_CREATEROLE>(RespCreateRole);
    Messages::on<MSG_RESP_UPDATEMONEY>(RespUpdateMoney);
    Messages::on<MSG_RESP_RENAME>(RespRename);

    for (uint16_t unused : {PartnerCurrency, PartnerGifts}) Messages::on(unused, [] {});

    Player* player = GetMainPlayer();
    Messages::on(*player, &Player::Server_RespInitdailyData);
    Messages::on(ToTeamDungeon, *invitations, &Invitations::Server_RespTeamDungeonInvitetation);
    Messages::on(ToTeamDefence, *invitations, &Invitations::Server_RespTeamDefendInvitation);
    Messages::on(*invitations, &Invitations::Server_MultiPve_RespInvation);
    Messages::on<MSG_RESP_SCENESKININFO>(RespSceneSkinInfo);
    Messages::on(*sceneSkins, &SceneSkins::Server_RespUpdateSceneSkin);
    Messages::on(*sceneSkins, &SceneSkins::Server_RespExchangeSceneSkin);
    Messages::on(*sceneSkins, &SceneSkins::Server_RespSwitchSceneSkin);
    // Only stored: no screen shows it.
    Messages::on<MSG_RESP_BANROLE>([=](auto& m) { player->KeepReply(m); });
}
