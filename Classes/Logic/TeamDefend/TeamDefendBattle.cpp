// The battle of a room: collects what the servers send about it, then adds the buildings of all members at
// the positions from the servers, with the heroes whom they have posted.
#include <algorithm>
#include <functional>
#include <utility>

#include "Classes/Battle/DefenceWaves.h"
#include "Classes/Battle/GameInstanceManager.h"
#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Object/GameState.h"
#include "Classes/Logic/Owner/ChoosePlayer.h"
#include "Classes/Logic/TeamDefend/TeamDefend.h"
#include "Classes/Logic/scene/BattleScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/NetCenter/BattleMessages.h"
#include "Classes/Net/NetCenter/DungeonsRecords.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"

// --- What the servers send

void TeamDefend::Server_RespTeamDefendStart() {
    if (!handleStart()) return;
    m_waves.clear();
    m_damaged = false;
    m_fighters.clear();
    m_places.clear();
    Battles::follow({.type = BattleTeamDefend, .enemy = nullptr, .backSeconds = Battles::NoWayBack});
}

void TeamDefend::Server_RespTeamDefendBattle() {
    if (!Battles::answered(BattleTeamDefend)) return;
    if (!m_damaged) return ChoosePlayer::Instance()->CreateTeamDefendBattle();
    constexpr uint32_t notFought = 0;              // milliseconds
    RequestFinishBattle(AttackIsOver, notFought);  // so that the other members don't wait for the player
    Battles::giveUp();
    say(Texts::NotNow);
}

void TeamDefend::Server_RespTeamDefendBattlePlayer(const MSG_RESP_TEAMDEFEND_FIGHTER& m) {
    m_fighters.push_back({.userId = m.userId,
                          .name = text(m.name),
                          .nobility = m.nobility,
                          .area = m.area,
                          .layout = m.layout,
                          .helpers = m.helpers});
}

void TeamDefend::Server_RespTeamDefendBattlePlayerPos(const MSG_RESP_TEAMDEFEND_PLACES& m) {
    m_places[m.userId] = m;
}

std::vector<TeamDefender> TeamDefend::fighters() const {
    std::vector<TeamDefender> all;
    for (const TeamDefendPlayerInfo& player : m_fighters) {
        const auto places = m_places.find(player.userId);
        if (places == m_places.end()) continue;
        TeamDefender& fighter = all.emplace_back(TeamDefender{.player = player});
        std::ranges::copy(places->second.places, fighter.places.begin());
    }
    return all;
}

int32_t TeamDefend::homeIdOf(int32_t inBattle) const {
    const auto all = fighters();
    const size_t member = size_t(inBattle / HeroesEach);
    return member < all.size() && all[member].player.userId == me() ? inBattle % HeroesEach : 0;
}

bool addMonsters(std::vector<DefenceWave>& waves, const MSG_RESP_TEAMDEFEND_SOLDIERS& m) {
    bool fit = true;
    for (const auto& entry : Message::entries(m.waves, m.count))
        for (const auto& group : Message::entries(entry.groups, entry.count))
            fit &= addMonsters(
                waves, entry.frame,
                DefenceWave::Soldiers{.id = group.kind, .level = group.level, .count = group.count});
    return fit;
}

bool addMonsters(std::vector<DefenceWave>& waves, const MSG_RESP_TEAMDEFEND_HEROES& m) {
    bool fit = true;
    for (const auto& entry : Message::entries(m.waves, m.count))
        for (const auto& group : Message::entries(entry.groups, entry.count))
            fit &= addMonsters(waves, entry.frame,
                               DefenceWave::Heroes{.firstId = group.firstId,
                                                   .kind = group.kind,
                                                   .talent = group.talent,
                                                   .level = group.level,
                                                   .skillLevel = group.skillLevel,
                                                   .count = group.count});
    return fit;
}

void TeamDefend::Server_RespTeamDefendBattleSoldier(const MSG_RESP_TEAMDEFEND_SOLDIERS& m) {
    m_damaged |= !addMonsters(m_waves, m);
}
void TeamDefend::Server_RespTeamDefendBattleHero(const MSG_RESP_TEAMDEFEND_HEROES& m) {
    m_damaged |= !addMonsters(m_waves, m);
}

// --- The common base

namespace {

// Null for an unknown kind.
Building* makeHouse(const TeamHouse& entry) {
    auto* house =
        static_cast<Building*>(GameObjectManager::Instance()->CreateObject(ObjectBuilding, entry.kind));
    if (!house) return nullptr;
    house->SetID(entry.id);
    house->SetPos(entry.at.x, entry.at.y);
    house->SetLvl(entry.level);
    house->SetWorkTime(0);
    house->SetStored(0);
    return house;
}

// The base that all members defend together. `add` adds the buildings and heroes of one member.
class CommonBase {
public:
    CommonBase(ChoosePlayer& owner, std::function<void(Building&)> joinBattle)
        : m_owner(owner), m_joinBattle(std::move(joinBattle)) {}
    void add(const TeamDefender& fighter);
    void sendCrews() const;
    const std::vector<Hero*>& ownHeroes() const { return m_own; }

private:
    Hero* post(int64_t owner, const HeroSpec& spec, Building& porch);
    void placeCrew(Building& tower, const TeamHouse& entry);

    ChoosePlayer& m_owner;
    std::function<void(Building&)> m_joinBattle;
    MSG_RESP_ECTYPEBUILDINGPLUS m_crews{};
    std::vector<Hero*> m_own;  // the player's own heroes
    int m_members = 0;
    uint16_t m_lastHouse = 0;
};

void CommonBase::add(const TeamDefender& fighter) {
    const int64_t owner = fighter.player.userId;
    SceneBattleInterface::Instance()->ReSetTeamId(owner);
    std::vector<const Hero*> heroes;
    for (const TeamHouse& entry : fighter.houses(m_members++, m_lastHouse)) {
        m_lastHouse = entry.id;
        Building* house = makeHouse(entry);
        if (!house) continue;
        if (const Hero* hero = post(owner, entry.hero, *house)) heroes.push_back(hero);
        if (!m_owner._addBuilding(house, true)) {
            GameObjectManager::Instance()->DestoryObject(house);
            continue;
        }
        m_joinBattle(*house);
        if (entry.towerKind >= 0) placeCrew(*house, entry);
    }
    SceneBattleInterface::Instance()->PushProtector(GameInstanceManager::GetProtectorData(heroes),
                                                    CampDefender, owner);
}

Hero* CommonBase::post(int64_t owner, const HeroSpec& spec, Building& porch) {
    Hero* hero = spec.kind ? spec.make() : nullptr;
    if (!hero) return nullptr;
    Hero* pet = hero->companion;
    keepUntilHome(pet);
    m_owner.AddHero(hero);  // this replaces his pet by one of the base, which has none
    hero->companion = pet;
    porch.SetStored(float(hero->GetID()));
    if (owner == GetMainPlayer()->GetUserId()) m_own.push_back(hero);
    return hero;
}

void CommonBase::placeCrew(Building& tower, const TeamHouse& entry) {
    if (m_crews.count == std::size(m_crews.towers)) return;
    auto& crew = m_crews.towers[m_crews.count++];
    crew.building = entry.id;
    std::ranges::copy(entry.crew, crew.levels);
    auto& bonuses = m_owner.GetBuildingBindHeroLevelInfo(tower.GetID());
    for (uint8_t slot = 0; slot < entry.crew.size(); ++slot)
        if (entry.crew[slot])
            bonuses.emplace_back().SetLevel(uint8_t(entry.towerKind), slot, entry.crew[slot]);
    m_owner._reFlashBuildingBindHerosNode(&tower);
}

void CommonBase::sendCrews() const {
    for (const auto& tower : Message::entries(m_crews.towers, m_crews.count))
        SceneBattleProcessor::Instance()->region.AddBuildingBindHeroLevel(tower.building, tower.levels);
}

}  // namespace

void ChoosePlayer::CreateTeamDefendBattle() {
    const T_TeamDefendInfo* stage = playerTeamDefend->stage();
    const std::vector<TeamDefender> fighters = playerTeamDefend->fighters();
    if (!stage || fighters.empty()) return Battles::giveUp();
    ResetAll();
    const int map = teamDefendMap(stage->Id);
    auto* scene = SceneManager::GetInstance()->GetScene<BattleScene>(SceneKind::Battle, map);
    if (scene && scene->GetMapId() != map) scene->ChangeMap(map);
    SceneBattleInterface::Instance()->InitRegionInfo(map);
    forBattle = true;
    SetName(GetTextInfo(uint32_t(stage->NameID)));

    CommonBase base(*this, [this](Building& house) { joinBattle(house); });
    for (const TeamDefender& fighter : fighters) base.add(fighter);
    base.sendCrews();
    if (!Battles::begin({.state = StateTeamDefendBattle, .enemy = this, .guarded = false})) return;
    TeamDefend::battleBegins(base.ownHeroes());
}
