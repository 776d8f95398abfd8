#include "Classes/Logic/Player/Player.h"

#include <algorithm>
#include <cmath>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/SharedRules.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Data/VipLevels.h"
#include "Classes/Logic/Player/FindHero.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "Classes/Net/NetMessage.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "engine/base/FormatText.h"

Player* GetMainPlayer() {
    // Never deleted, since screens and scenes still use it when the program ends.
    static auto* player = new Player;
    return player;
}

int64_t ownId() { return GetMainPlayer()->GetUserId(); }
const std::string& ownName() { return GetMainPlayer()->GetName(); }
uint32_t ownBattlePower() { return GetMainPlayer()->GetBattlePower(); }
int32_t ownCredit() { return GetMainPlayer()->GetCredit(); }
Hero* ownHero(uint32_t id) { return GetMainPlayer()->GetHeroById(id); }
const std::map<uint32_t, Hero*>& ownHeroes() { return GetMainPlayer()->GetHeroList(); }

Hero* findHero(const std::function<bool(const Hero&)>& test) {
    for (auto [id, hero] : ownHeroes())
        if (test(*hero)) return hero;
    return nullptr;
}

Player::Player() : PlayerBase(OwnerKind::Main) {}

void Player::Init() {
    g_WeakNetSwitch = false;
    leagueWins = leagueAttempts = 0;
    leaguePoints = 0;
    battleRequest.end();
    m_guildWealth = m_merit = m_guildPoints = m_teamDungeonEntries = 0;
    m_blueEssence = m_redEssence = m_score = 0;
    pendingBattlePower = entrance = 0;
    m_replies.clear();
    m_role = {};
    ResetAll();
    ClearBattleObj();
    ClearLostSoldier();
    productionFactor = 1;
    PlayerHub::clear(GetUserId());
}

void Player::ResetAll() {
    PlayerBase::ResetAll();
    _initHero();
    OnVerifyPurchaseBack(0);
}

// --- Time

void Player::Update(float seconds) {
    if (m_clock > 0) {
        m_clock += uint32_t(seconds);
        m_clock2 += uint32_t(seconds);
    }
    if (countDown(m_protectTime, seconds)) PlatformImpl::getInstance()->DeleteNotification(ProtectionEnds, 0);
    countDown(m_ectypeRefreshTime, seconds);
    if (GetEctypeNum() == dungeonTables().GetDungenNum()) m_ectypeRefreshTime = 0;
    PlayerHub::tick(seconds);
}

void Player::UpdateUI(float seconds) { PlayerHub::refreshUI(seconds); }

void Player::Server_RespInitdailyData(const MSG_RESP_INITDAILYDATA& m) {
    SetServerTime(m.clock, m.clock2);
    leagueWins = 0;
    leagueAttempts = LeagueSearchesADay;
    PlayerHub::daily();
    NC::Notify(NC::NewDay);
}

// --- Values

// Defined here, since `Building` is in a lower layer and can't use the player.
float Building::growth() {
    const Player& player = *GetMainPlayer();
    const T_VipLevelInfo* vip = VipLevels::get().GetVipLevelInfo(player.GetVipLevel());
    return (1 + (vip ? vip->Add_ResourcesGrow : 0)) * player.productionFactor;
}

void Player::UpdateMoney(int32_t total) {
    spread(HouseKind::CoinCellar, int64_t(total) - GetMoney());
    SetMoney(total);
}
void Player::UpdateCrystal(int32_t total) {
    spread(HouseKind::DewCistern, int64_t(total) - GetCrystal());
    SetCrystal(total);
}
void Player::ModifyMoney(int32_t change) {
    spread(HouseKind::CoinCellar, change);
    PlayerBase::ModifyMoney(change);
}
void Player::ModifyCrystal(int32_t change) {
    spread(HouseKind::DewCistern, change);
    PlayerBase::ModifyCrystal(change);
}

// The stores fill or empty one after the other. The player also owns what doesn't fit into any store.
void Player::spread(HouseKind stores, int64_t change) {
    for (auto [id, building] : GetBuildingList()) {
        if (change == 0) return;
        // A building that isn't finished has no level. The stores after it don't change: it has to stay so,
        // as all devices do the same.
        const T_BuildLvlInfo* level = building->GetBuildLvlInfo();
        if (!level) return;
        if (!building->isA(stores)) continue;
        const float stored = building->GetStored();
        float after;
        if (change < 0) {
            if (stored < 1) continue;
            after = std::max(float(change) + stored, 0.f);
        } else {
            const float capacity = float(level->Resources_Stored);
            if (stored >= capacity) continue;
            after = std::min(capacity, stored + float(change));
        }
        change -= int64_t(after - stored);
        building->SetStored(after);
        Building::refilled(building);
    }
}

void Player::SetConsortiaWealth(int32_t wealth) {
    m_guildWealth = std::max(wealth, 0);
    UpdatePlayerData(GuildWealthChanged);
}
void Player::SetMeritWealth(int32_t merit) {
    m_merit = merit;
    UpdatePlayerData(MeritChanged);
}
void Player::SetBlueEssence(uint32_t essence) {
    m_blueEssence = essence;
    UpdatePlayerData(BlueEssenceChanged);
}
void Player::SetRedEssence(uint32_t essence) {
    m_redEssence = essence;
    UpdatePlayerData(RedEssenceChanged);
}
void Player::SetConsumptiveScore(uint32_t score) {
    m_score = score;
    UpdatePlayerData(ScoreChanged);
}
void Player::SetGuildIntegral(int32_t points) {
    m_guildPoints = points;
    UpdatePlayerData(GuildPointsChanged);
}
void Player::SetShopStauts(uint8_t status) {
    m_shopStatus = status;
    UpdatePlayerData(ShopStatusChanged);
}

void Player::SetTeamDungeonEnterNum(int32_t entries) {
    m_teamDungeonEntries = entries;
    City::refreshMarks();
}

void Player::UpdatePlayerData(E_UpdatePlayerType type) {
    PlayerHub::valueChanged(type);
    switch (type) {
        case MoneyChanged: return NC::Notify(NC::Coins, GetMoney());
        case CrystalChanged: return NC::Notify(NC::Dew, GetCrystal());
        case CreditChanged: return NC::Notify(NC::Sparks, GetCredit());
        case MeritChanged: return NC::Notify(NC::Thanks, m_merit);
        case BlueEssenceChanged: return NC::Notify(NC::BlueInk, m_blueEssence);
        case RedEssenceChanged: return NC::Notify(NC::RedInk, m_redEssence);
        case ScoreChanged: return NC::Notify(NC::Receipts, m_score);
        case GuildWealthChanged: return NC::Notify(NC::OwnPledges, m_guildWealth);
        case BattlePowerChanged: return NC::Notify(NC::BattlePower);
        case GuildPointsChanged: return NC::Notify(NC::GuildPoints, m_guildPoints);
        case MaxMoneyChanged:
        case MaxCrystalChanged:
        case VipChanged:
        case StorageMoneyChanged:
        case StorageCrystalChanged:
        case HonorChanged:
        case ShopStatusChanged: return;  // only for those who listen to `PlayerHub::valueChanged`
    }
}

// --- Checks

bool Player::CheckName() {
    if (!GetName().empty()) return true;
    City::foldMenus();
    Screens::show("CreateRoleFrame");
    return false;
}

bool Player::CheckBattlePower(uint32_t needed) {
    if (GetBattlePower() >= needed) return true;
    say(engine::formatText(GetTextInfo(Texts::NeedsPower), needed));
    return false;
}

const Message* Player::keptReply(uint16_t id) const {
    auto reply = m_replies.find(id);
    return reply == m_replies.end() ? nullptr : &reply->second;
}
void Player::SetHeroManualChip(uint16_t hero, uint16_t count) { m_heroChips[hero] = count; }
