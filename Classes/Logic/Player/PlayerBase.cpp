/*
 * Stores the values of one map owner, such as resources, rank, protection time, heroes and the
 * guild record. The resource setters here store a value and then call the virtual
 * UpdatePlayerData, so that a derived class can refresh what shows it. Rank and VIP builders are
 * derived from battle power and paid money, so those setters read the old state before they
 * assign. Heroes are held as plain pointers and are destroyed through GameObjectManager when they
 * leave the map.
 */
#include "Classes/Logic/Player/PlayerBase.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/SharedRules.h"
#include "Classes/Data/SoldierTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Data/VipLevels.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/Player/PlayerNews.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "engine/base/FormatText.h"

enum : uint32_t { TextProtectionEnds = 31649 };

PlayerBase::PlayerBase(OwnerKind kind) : m_kind(kind) {}
PlayerBase::~PlayerBase() = default;

// The addition runs in 64 bits, so two int32_t values can't overflow before the clamp: 2147483000
// + 1000 gives 2147483647.
int32_t PlayerBase::sum(int32_t a, int64_t b) {
    using limits = std::numeric_limits<int32_t>;
    return int32_t(std::clamp<int64_t>(a + b, limits::min(), limits::max()));
}

// Returns true just once, in the step that reaches 0: 0.5 with a step of 1 gives 0 and true, and
// the next call returns false. A negative dt counts down, too.
bool PlayerBase::countDown(float& remaining, float dt) {
    if (remaining <= 0) return false;
    remaining = std::max(remaining - std::abs(dt), 0.f);
    return remaining == 0;
}

void PlayerBase::SetUserId(int64_t id) {
    // The first id after the initial -1 doesn't count as leaving, and neither does setting the
    // same id again.
    if (m_kind == OwnerKind::Main && m_userId > 0 && id != m_userId) PlayerNews::leaving();
    m_userId = id;
}

// --- Resources

void PlayerBase::SetCredit(int32_t credit) {
    m_credit = credit;
    UpdatePlayerData(CreditChanged);
}
void PlayerBase::SetMoney(int32_t money) {
    m_money = std::max(money, 0);
    UpdatePlayerData(MoneyChanged);
}
void PlayerBase::SetMaxMoney(int32_t max) {
    m_maxMoney = max;
    UpdatePlayerData(MaxMoneyChanged);
}
void PlayerBase::SetCrystal(int32_t crystal) {
    m_crystal = std::max(crystal, 0);
    UpdatePlayerData(CrystalChanged);
}
void PlayerBase::SetMaxCrystal(int32_t max) {
    m_maxCrystal = max;
    UpdatePlayerData(MaxCrystalChanged);
}
void PlayerBase::SetHonorPoint(uint32_t honor) {
    m_honor = honor;
    UpdatePlayerData(HonorChanged);
}
void PlayerBase::ModifyStorageMoney(int64_t change) {
    m_storageMoney = sum(m_storageMoney, change);
    UpdatePlayerData(StorageMoneyChanged);
}
void PlayerBase::ModifyStorageCrystal(int64_t change) {
    m_storageCrystal = sum(m_storageCrystal, change);
    UpdatePlayerData(StorageCrystalChanged);
}

// --- Rank and other values

const T_NobilityInfo* PlayerBase::GetNobilibyInfo() const {
    return itemTables().GetNobilityInfoByBattlePower(int32_t(m_battlePower));
}

int PlayerBase::GetNobilityLevel() const {
    const T_NobilityInfo* rank = GetNobilibyInfo();
    return rank ? rank->index : 0;
}

void PlayerBase::SetBattlePower(uint32_t power) {
    // The level is looked up from m_battlePower, so the old one must be read before the exchange
    // and the new one after it.
    const int oldLevel = GetNobilityLevel();
    const uint32_t oldPower = std::exchange(m_battlePower, power);
    const int level = GetNobilityLevel();
    UpdatePlayerData(BattlePowerChanged);

    if (m_kind == OwnerKind::Chosen) {
        constexpr float most = 20, asStrong = 5;
        const float mine = float(ownBattlePower());
        // An enemy of 3000 against 2000 of the main player gives 5 * 3000 / 2000 = 7.5, stored as
        // 7. If the main player has no power yet, the result is 20 and nothing is divided by 0.
        m_relativeStrength = uint32_t(mine > 0 ? std::min(most, asStrong * float(power) / mine) : most);
    }
    if (m_kind != OwnerKind::Main) return;

    PlayerNews::rankChanged(level > oldLevel);
    // ResetAll sets the power to 0, so the first value after it isn't announced as a rise.
    if (level > oldLevel && oldPower > 0)
        NC::Notify(NC::PowerRaised, engine::formatText("fb_level:%d", level));
    City::refreshMarks();
}

void PlayerBase::SetNobilityGainAward(uint8_t taken) {
    m_nobilityGainAward = taken;
    PlayerNews::rankChanged(false);
}

int PlayerBase::GetVipLevel() const { return VipLevels::get().GetVipLevelByRMB(m_rmb); }

void PlayerBase::SetRMB(int32_t total) {
    // m_buildingQueueMax includes the builders from the VIP level, so their old number must be
    // read before m_rmb changes. With 4 builders, 1 of them from VIP, a level that gives 2 leads
    // to 4 - 1 + 2 = 5, capped at MostBuilders.
    const int oldVipBuilders = GetBuildingVipQueueNum();
    m_rmb = total;
    PlayerNews::paid();
    const int builders = m_buildingQueueMax - oldVipBuilders + GetBuildingVipQueueNum();
    SetBuildingQueueMax(uint8_t(std::min(builders, MostBuilders)));
    UpdatePlayerData(VipChanged);
}

// --- Time

void PlayerBase::SetProtectEndTime(uint32_t seconds) {
    if (std::exchange(m_protectTime, float(seconds)) != float(seconds)) City::refresh();
    constexpr uint32_t margin = 10;  // the reminder comes this many seconds after the protection has ended
    PlatformImpl* platform = PlatformImpl::getInstance();
    // 3600 seconds schedule the reminder for 3610; 10 or fewer remove it.
    if (seconds > margin)
        platform->CreateNotification(ProtectionEnds, 0, GetTextInfo(TextProtectionEnds),
                                     int(seconds + margin));
    else
        platform->DeleteNotification(ProtectionEnds, 0);
}

// --- Heroes and soldiers

Hero* PlayerBase::GetHeroById(uint32_t id) const {
    auto hero = m_heroes.find(id);
    return hero == m_heroes.end() ? nullptr : hero->second;
}

void PlayerBase::AddHero(Hero* hero) {
    // A new id gets a null entry here. The comparison below keeps a hero who is added again from
    // being destroyed while still in use.
    Hero*& place = m_heroes[uint32_t(hero->GetID())];
    if (place && place != hero) GameObjectManager::Instance()->DestoryObject(place);
    place = hero;
    hero->companion = GetPetDateByHeroId(uint32_t(hero->GetID()));
}

void PlayerBase::RemoveHeroByID(int64_t id) {
    if (id < 0) return PlayerBase::_initHero();  // `Player::_initHero` would clear other values, too
    auto hero = m_heroes.find(uint32_t(id));
    if (hero == m_heroes.end()) return;
    GameObjectManager::Instance()->DestoryObject(hero->second);
    m_heroes.erase(hero);
}

void PlayerBase::_initHero() {
    // The map is emptied before the first hero is destroyed, so a lookup during the destruction
    // can't return a deleted hero.
    for (auto [id, hero] : std::exchange(m_heroes, {})) GameObjectManager::Instance()->DestoryObject(hero);
    m_skinLevels.clear();
    m_boundHeroes.clear();
}

uint8_t PlayerBase::GetSoldierLevel(uint16_t soldier) const {
    auto level = m_soldierLevels.find(soldier);
    return level == m_soldierLevels.end() ? 1 : level->second;
}

bool PlayerBase::IsSoldierNeedTraining() const {
    // The number of rows is the highest level: with 3 rows, a kind at level 2 still counts, but
    // not at level 3.
    for (const auto& [id, kind] : soldierTables().soldiers())
        if (GetSoldierLevel(id) < kind->levels.size()) return true;
    return false;
}

// --- The rest

void PlayerBase::SetConsortiaMySelf(const MSG_RESP_CONSORTIAMYSELF& guild) {
    m_guild = guild;
    UpdateConsortiaBuilding();
}

void PlayerBase::ResetAll() {
    // These fields are assigned directly, so no UpdatePlayerData is sent for them.
    m_credit = m_money = m_maxMoney = m_crystal = m_maxCrystal = 0;
    m_storageMoney = m_storageCrystal = 0;
    m_relativeStrength = 0;
    SetEctypeNum(0);
    SetEctypeRefreshTime(0);
    m_plunderScale = 1;
    // Dropped before the buildings are deleted, so that the selection doesn't point to a deleted
    // one.
    m_picked = nullptr;
    m_soldierLevels.clear();
    _initBuilding();
    _initPet();
    soulArms.clear();
    PlayerBase::_initHero();  // `Player::ResetAll` also calls `Player::_initHero`
    _initSoldier();
    m_boundHeroLevels.clear();
    m_guild = {};
    m_guild.guildId = m_kind == OwnerKind::Main ? GuildNotKnownYet : NoGuild;
    m_nobilityGainAward = 1;  // no gift is offered until the server has sent the value
    m_rmb = 0;
    m_battlePower = 0;
}

// An unknown id gets an empty entry, so the call can change the map. ResetAll clears it, which
// ends the references returned here.
std::vector<BuildingBindHeroExpLevel>& PlayerBase::GetBuildingBindHeroLevelInfo(int32_t id) {
    return m_boundHeroLevels[id];
}
const MSG_BUILDINGBINDHERO& PlayerBase::GeBuildingBindHero(int32_t building) {
    return m_boundHeroes[building];
}
const std::vector<Soldier*>& PlayerBase::GetSoldiersList(int32_t barracks) { return m_soldiers[barracks]; }
