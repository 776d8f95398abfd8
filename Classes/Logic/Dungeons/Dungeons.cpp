#include "Classes/Logic/Dungeons/Dungeons.h"

#include <algorithm>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Dungeons/DungePlayer.h"
#include "Classes/Logic/Festivals/PlayerFestival.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/HeroHallows/HeroHallows.h"
#include "Classes/Logic/Heroes/FBHeroLvlStatistics.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Pets/Player_Pet.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/scene/map/MapManager.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/DungeonsMessages.h"
#include "Classes/Net/RequestLock.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Platform/base/Interlude.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/ScreenTabs.h"
#include "Classes/Platform/base/Screens.h"

PerAccount<Dungeons> playerDungeons{PlayerHub::Clear::Dungeons};

// The battle in the first minutes of the game. Its stars don't count.
static constexpr uint16_t FirstEvening = 0;

uint8_t Dungeons::GetDungensStar(uint16_t dungeon) const {
    const auto passed = m_stars.find(dungeon);
    return passed == m_stars.end() ? NeverPassed : passed->second;
}

int Dungeons::GetDungensStarSum() const {
    int sum = 0;
    for (auto [id, stars] : m_stars)
        if (id != FirstEvening) sum += stars;
    return sum;
}

Dungeons::Stars Dungeons::GetGroupDungensStar(uint16_t id) const {
    Stars stars;
    for (auto [dungeon, won] : m_stars) {
        const T_DungenInfo* row = dungeonTables().GetDungenInfo(dungeon);
        if (row && row->KindID == id) stars.won += won;
    }
    if (const T_DungenGroup* group = dungeonTables().GetDungenGroup(id))
        stars.most = MostStars * int(group->stages.size());
    return stars;
}

int Dungeons::GetPassDungensNum(uint16_t group) const {
    const auto passed = m_passed.find(group);
    return passed == m_passed.end() ? 0 : passed->second;
}

int Dungeons::GetPassDungensNumAll(int difficulty) const {
    int sum = 0;
    for (auto [id, passed] : m_passed)
        if (const T_DungenGroup* group = dungeonTables().GetDungenGroup(id);
            group && group->Group == difficulty)
            sum += passed;
    return sum;
}

void Dungeons::SetDungensStar(uint16_t id, uint8_t stars) {
    const T_DungenInfo* row = dungeonTables().GetDungenInfo(id);
    if (id == FirstEvening || !row || !stars) return;
    const int before = GetDungensStarSum();
    uint8_t& best = m_stars[id];
    if (!best) {
        constexpr uint16_t third = 3;
        ++m_passed[row->KindID];
        if (id == third) NC::Notify(NC::ThirdPlacePassed);
    }
    best = std::max(best, stars);

    const int after = GetDungensStarSum();
    const auto reaches = [=](int sum) { return before < sum && after >= sum; };
    if (reaches(24))
        NC::Notify(NC::StarsOfDungeons24);
    else if (reaches(60))
        NC::Notify(NC::StarsOfDungeons60);
}

// --- Conditions

bool Dungeons::IsCanAtkDungens(uint16_t id) const {
    const T_DungenInfo* row = dungeonTables().GetDungenInfo(id);
    return row && row->isOpenWith(m_stars);
}

bool Dungeons::IsUnLockDungens(uint16_t id) const {
    const T_DungenGroup* group = dungeonTables().GetDungenGroup(id);
    return group && !group->stages.empty() && IsCanAtkDungens(group->stages.front()->ID);
}

// --- Gifts for stars

int Dungeons::GetEctypeRewardIndex(uint16_t group) const {
    const auto taken = m_gifts.find(group);
    return taken == m_gifts.end() ? NoReward : taken->second;
}

int Dungeons::dueReward(uint16_t id) const {
    const T_DungenGroup* group = dungeonTables().GetDungenGroup(id);
    if (!group) return NoReward;
    const int won = GetGroupDungensStar(id).won;
    for (int i = int(group->starRewards.size()) - 1; i > GetEctypeRewardIndex(id); --i)
        if (group->starRewards[size_t(i)].stars <= won) return i;
    return NoReward;
}

// --- Attempts and sweeps

int Dungeons::mostAttempts() {
    return dungeonTables().GetDungenNum() + Player_Pet::Instance()->extra(PetsDungeonAttempts);
}

// Half, all or twice the coins that a victory gives, by the stage's difficulty.
int32_t Dungeons::sweepPrice(const T_DungenInfo& dungeon) {
    const auto gold = int32_t(dungeon.Gold);
    if (dungeon.Type < dungeon.Hard) return int32_t(gold * 0.5 + 0.5);  // rounded up
    return dungeon.Type < dungeon.Harder ? gold : gold * 2;
}

// --- Messages

void Dungeons::Server_RespPassDungens(const MSG_RESP_PASSECTYPE& m) {
    for (const auto& dungeon : Message::entries(m.dungeons, m.count)) {
        const T_DungenInfo* row = dungeonTables().GetDungenInfo(dungeon.id);
        if (!row) continue;
        if (!m_stars.contains(dungeon.id)) ++m_passed[row->KindID];
        m_stars[dungeon.id] = dungeon.stars;
    }
}

void Dungeons::Server_RespEctypeReward(const MSG_RESP_ECTYPEREWARD& m) {
    constexpr uint8_t lastGift = 2;  // each valley has three
    if (m.result || m.reward > lastGift) return;
    const int first = GetEctypeRewardIndex(m.group) + 1;
    rewarded(m.group, first, m.reward);
    m_gifts[m.group] = m.reward;
}

void Dungeons::Server_RespEctypeSectionReward(const MSG_RESP_ECTYPESECTIONREWARD& m) {
    m_gifts.clear();
    for (const auto& entry : Message::entries(m.groups, m.count)) m_gifts[entry.group] = entry.reward;
}

// --- Battles and sweeps

void AttackDungen(uint16_t dungeon, bool revives) {
    const bool setsOut =
        GameLogic::Instance()->GetState() == StateMainCity &&
        Battles::setOut(
            {.type = BattleDungeon, .enemy = DungePlayer::Instance(), .backSeconds = Battles::NoWayBack});
    Interlude::whenCovered([] { Screens::close("DungenMainFrame", false); });
    if (!setsOut) return;
    const T_DungenInfo* stage = dungeonTables().GetDungenInfo(dungeon);
    const T_DungenGroup* group = stage ? dungeonTables().GetDungenGroup(stage->KindID) : nullptr;
    if (group && MapManager::GetInstance()->GetMapInfo(group->Ground))
        DungePlayer::Instance()->stageMap = group->Ground;
    RequestEctypeInfo(dungeon, revives);
}

// Locked while the result of a sweep is awaited.
static RequestLock& sweepLock() {
    static RequestLock lock;
    return lock;
}

void SweepDungen(uint16_t dungeon) {
    if (!sweepLock().take()) return;
    playerFestivals->CleanFestivalBattleItemEvent();  // a sweep counts as a new battle
    RequestEctypeClean(dungeon, UserLocalData::Instance()->_checkHeroIds(LocalSweepHeroes));
}

static void takeSweepResult(const MSG_RESP_ECTYPE_CLEAN& m) {
    const bool isAwaited = sweepLock().answered();
    if (m.result) return;
    std::map<uint16_t, int32_t> gains;
    for (const auto& entry : Message::entries(m.heroes, m.count)) {
        Hero* hero = GetMainPlayer()->GetHeroById(entry.hero);
        if (!hero) continue;
        if (entry.exp) {
            gains[uint16_t(hero->GetID())] = entry.exp - hero->GetExp();
            hero->SetExp(entry.exp);
        }
        if (entry.peakExp) hero->peakExp = entry.peakExp;
    }
    GetMainPlayer()->_reFlashCanPromotion();
    if (m.count) heroLevelStatistics->Collect();
    const T_DungenInfo* dungeon = dungeonTables().GetDungenInfo(m.dungeon);
    if (isAwaited && dungeon && GameLogic::Instance()->GetState() == StateMainCity)
        Dungeons::swept({.dungeon = *dungeon,
                         .learned = m.count > 0,
                         .gains = std::move(gains),
                         .heroClips = int(m.heroClips)});
}

void InstallDungeons() {
    Messages::on(*playerDungeons, &Dungeons::Server_RespPassDungens);
    Messages::on<MSG_RESP_ADDECTYPENUM>([](auto& m) {
        GetMainPlayer()->SetEctypeRefreshTime(float(m.refreshTime));
        GetMainPlayer()->SetEctypeNum(m.attempts);
        Dungeons::attemptsChanged();
    });
    Messages::on<MSG_RESP_ECTYPE_CLEAN>(takeSweepResult);
    Messages::on(*playerDungeons, &Dungeons::Server_RespEctypeReward);
    Messages::on(*playerDungeons, &Dungeons::Server_RespEctypeSectionReward);
    Battles::ended.listen([](const Battles::Fought& battle, uint8_t stars) {
        if (battle.type == BattleDungeon) playerDungeons->SetDungensStar(uint16_t(battle.place), stars);
    });
    PaidActions::on(PayDungeon, [](const PaidArgs&) { RequestAddEctypeNum(); });
    HeroHallows::on(
        HeroHallows::DungeonStars,
        {[](int32_t id) { return playerDungeons->GetDungensStar(uint16_t(id)) == Dungeons::MostStars; },
         [] { Screens::show("DungenMainFrame", {.tab = DungeonsHard}); }});
}
