#include "Classes/Battle/BattleWatchPlayer.h"

#include "Classes/Battle/GameInstanceManager.h"
#include "Classes/Battle/SceneBattleBridge.h"
#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/GuildTables.h"
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Object/GameState.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/scene/ArenaScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Logic/scene/map/SceneMap.h"

using battle::Point;

namespace {

constexpr size_t MostHeroes = 6;  // of a side in a recorded battle

void placeAt(HeroSpec& hero, const SceneStage& stage, int x, int y, bool centre) {
    const Point at = stage.GetMapPositionByCell(x, y, centre);
    hero.x = uint16_t(at.x), hero.y = uint16_t(at.y);
}

// Empties the map, and hides the squares on which players place heroes.
void clearGround(int map) {
    auto* ground = SceneManager::GetInstance()->GetScene<ArenaScene>(SceneKind::Territory, map);
    if (!ground) return;
    ground->ResetAll();
    for (auto side : {MapSide::Left, MapSide::Right}) ground->SetHeroBaseVisible(side, false);
}

}  // namespace

BattleWatchPlayer* GetBattleWatchPlayer() {
    static auto* player = new BattleWatchPlayer;
    return player;
}

void BattleWatchPlayer::forgetHeroes() {
    for (Heroes* heroes : {&m_attackers, &m_defenders})
        for (Hero* hero : std::exchange(*heroes, {})) {
            GameObjectManager::Instance()->DestoryObject(hero->companion);
            GameObjectManager::Instance()->DestoryObject(hero);
        }
    attackersPower = defendersPower = 0;
    m_wounded.clear();
}

void BattleWatchPlayer::ResetAll() {
    PlayerBase::ResetAll();
    forgetHeroes();
    m_matching = {};
    SceneManager::GetInstance()->DeleteScene(SceneKind::Territory);
}

int BattleWatchPlayer::GetWaitingEnterHeroCount(int camp) const {
    const int state = gameState();
    return (state == StateTerritoryWatch || state == StateChampionship) && camp <= CampAttacker;
}

std::vector<const Hero*> BattleWatchPlayer::heroes(E_Game_Camp_State camp) const {
    const Heroes& heroes = camp == CampAttacker ? m_attackers : m_defenders;
    return {heroes.begin(), heroes.end()};
}

bool BattleWatchPlayer::IsLeftAttack() const { return m_matching.first.userId == ownId(); }

// Sets the map and the seed, but no mode: watched battles send nothing to the server.
void BattleWatchPlayer::prepare(uint32_t seed, int map) {
    SceneBattleInterface::Instance()->SetBattleMode(
        {.head = {}, .seed = seed, .target = MSG_RESP_BATTLE_OPERATION::OfBase});
    SceneBattleInterface::Instance()->InitRegionInfo(map);
}

void BattleWatchPlayer::enter(const Heroes& heroes, E_Game_Camp_State camp, int64_t owner) {
    SceneBattleInterface* battles = SceneBattleInterface::Instance();
    battles->ReSetTeamId(owner);
    for (Hero* hero : heroes) SceneBattleBridge::Instance()->PushTerritoryHero(*hero, camp);
    battles->PushProtector(GameInstanceManager::GetProtectorData({heroes.begin(), heroes.end()}), camp,
                           owner);
}

// --- Championship

void BattleWatchPlayer::StartChampionshipBattle(const MSG_RESP_HERO_CHAMPIONSHIP_BATTLE_MATCHING& message) {
    if (gameState() != StateMainCity) return;
    ResetAll();
    SceneBattleProcessor* battle = SceneBattleProcessor::Instance();
    battle->EndBattle();
    m_matching = message;
    const int map = m_matching.map;
    clearGround(map);
    prepare(m_matching.seed, map);

    constexpr MapSide OfBattles{2};  // the side number of buildings in neither half of the map
    if (const auto* places = SceneMap::Instance()->GetBuildInfo(map, OfBattles))
        for (size_t i = 0; i < places->size(); ++i) {
            const CBaseArenaBuildInfo& place = (*places)[i];
            battle->PushDungeonBuilding({.id = uint16_t(i),
                                         .x = place.x,
                                         .y = place.y,
                                         .level = uint8_t(std::max(place.level - 1, 0)),
                                         .staticId = place.NodeId});
        }
    const SceneStage& stage = battle->region.stage;
    for (auto camp : {CampDefender, CampAttacker})
        for (const HeroSpec& spec : championshipFighters(championshipUser(camp), map, camp, stage))
            if (Hero* hero = spec.make()) (camp == CampAttacker ? m_attackers : m_defenders).push_back(hero);
    enterState(StateChampionship);
}

std::vector<HeroSpec> championshipFighters(const HeroChampionshipUserInfo& user, int map,
                                           E_Game_Camp_State camp, const SceneStage& stage) {
    const MapSide side = camp == CampAttacker ? MapSide::Right : MapSide::Left;
    std::vector<HeroSpec> fighters;
    for (const auto& entry : Message::entries(user.heroes, user.count)) {
        const auto* cell = SceneMap::Instance()->GetArenaCell(map, side, entry.cell);
        if (!cell) continue;
        HeroSpec spec = HeroSpec::of(entry);
        spec.skillLevel = entry.skillLevel;
        spec.protectorLevel = uint8_t(heroCampTables().championshipOfCamps());
        // In the middle of his square.
        const int half = (cell->w + 1) / 2;
        placeAt(spec, stage, cell->x + half, cell->y + half, cell->w % 2);
        fighters.push_back(spec);
    }
    return fighters;
}

void BattleWatchPlayer::DoChampionshipHeroEnter(E_Game_Camp_State camp) {
    const bool attack = camp == CampAttacker;
    enter(attack ? m_attackers : m_defenders, camp, attack == IsLeftAttack() ? ownId() : -1);
    // The sides face each other, whichever half of the map is theirs.
    constexpr int middle = battle::GridSize / 2;
    const SceneStage& stage = SceneBattleProcessor::Instance()->region.stage;
    const float centre = stage.GetMapPositionByCell(middle, middle, true).x;
    for (const Hero* hero : heroes(camp))
        ActionPlayer::GetInstance()->PlayAction(hero->GetNode(), ActionStand,
                                                hero->GetX() < centre ? Facing::Right : Facing::Left);
}

// --- Territory

void BattleWatchPlayer::StartTerritoryWatch(const TerritoryBattleVideoEx& video,
                                            const TerritoryBattleVideoHeroAddAttr* skins, bool fullReset) {
    if (fullReset)
        ResetAll();
    else
        forgetHeroes();
    SceneBattleProcessor::Instance()->EndBattle();
    constexpr int map = gameState(StateTerritoryWatch).map;
    clearGround(map);
    prepare(video.seed, map);

    const SceneStage& stage = SceneBattleProcessor::Instance()->region.stage;
    for (bool attack : {true, false})
        for (const HeroSpec& spec : territoryFighters(video, attack, stage, skins)) {
            Hero* hero = spec.make();
            if (!hero) continue;
            (attack ? attackersPower : defendersPower) += hero->GetPower();
            (attack ? m_attackers : m_defenders).push_back(hero);
        }
    const auto wounded = Message::entries(video.wounded, video.woundedCount);
    m_wounded.assign(wounded.begin(), wounded.end());
    m_woundedSide = video.side;
}

namespace {

// What a recorded hero wears and has learned.
void dress(HeroSpec& hero, const TerritoryBattleVideoEx::HeroEntry& entry, const uint32_t* skin) {
    hero.posyLevel = entry.posyLevel;
    hero.posys = entry.posys;
    hero.soulArms = entry.soulArms;
    hero.fateLevel = entry.fateLevel;
    if (skin) std::copy_n(skin, hero.skin.size(), hero.skin.begin());
    hero.protectorLevel = entry.protectorLevel;
    hero.peakLevel = entry.peakLevel;
}

bool placeAt(HeroSpec& hero, const SceneStage& stage, int position) {
    const T_Positon* cell = territoryTables().GetTerritoryBattlePos(uint8_t(position));
    if (cell) placeAt(hero, stage, int(cell->PosX), int(cell->PosY), true);
    return cell;
}

std::vector<HeroSpec> monstersOf(const TerritoryBattleVideoEx& video, const SceneStage& stage,
                                 const uint32_t (*skins)[8]) {
    std::vector<HeroSpec> monsters;
    const TerritoryNpcLineup* lineup = territoryTables().GetTerritoryNpcLineup(video.lineup);
    for (size_t i = 0; lineup && i < lineup->heroes.size(); ++i) {
        const TerritoryMonster& monster = lineup->heroes[i];
        HeroSpec spec{.kind = monster.hero,
                      .id = int32_t(i + 1),
                      .level = monster.level,
                      .skillLevel = monster.skillLevel,
                      .talent = monster.talent};
        placeAt(spec, stage, monster.position);
        if (i < video.defenderCount)
            dress(spec, video.defender(i), skins && i < MostHeroes ? skins[i] : nullptr);
        monsters.push_back(spec);
    }
    return monsters;
}

}  // namespace

std::vector<HeroSpec> territoryFighters(const TerritoryBattleVideoEx& video, bool attack,
                                        const SceneStage& stage,
                                        const TerritoryBattleVideoHeroAddAttr* skins) {
    constexpr int DefendersFrom = 10;
    if (!attack && video.lineup) return monstersOf(video, stage, skins ? skins->defenders : nullptr);
    std::vector<HeroSpec> fighters;
    const size_t count = attack ? video.attackerCount : video.defenderCount;
    for (size_t i = 0; i < std::min(count, MostHeroes); ++i) {
        const auto entry = attack ? video.attackers[i] : video.defender(i);
        HeroSpec spec = HeroSpec::of(entry);
        spec.skillLevel = entry.skillLevel;
        spec.pet = {.kind = entry.pet, .id = entry.id, .level = entry.petLevel};
        if (!placeAt(spec, stage, entry.position + (attack ? 0 : DefendersFrom))) continue;
        dress(spec, entry, !skins ? nullptr : attack ? skins->attackers[i] : skins->defenders[i]);
        fighters.push_back(spec);
    }
    return fighters;
}

void BattleWatchPlayer::DoTerritoryHeroEnter(E_Game_Camp_State camp) {
    const bool attack = camp == CampAttacker;
    const Heroes& heroes = attack ? m_attackers : m_defenders;
    enter(heroes, camp, attack ? ownId() : -1);
    enum WoundedSide { Attackers = 1, Defenders = 2 };
    if (m_woundedSide != (attack ? Attackers : Defenders)) return;
    for (const Hero* hero : heroes)
        for (const auto& wounded : m_wounded) {
            if (wounded.hero != hero->GetID()) continue;
            using Change = QZ_Scene_Addtional;
            auto change = [&](uint8_t attribute, int32_t value) {
                SceneBattleProcessor::Instance()->SetSceneAddtional({.id = uint16_t(hero->GetID()),
                                                                     .camp = uint8_t(camp),
                                                                     .attribute = attribute,
                                                                     .value = value});
            };
            change(Change::HP, wounded.hp);
            change(Change::MP, wounded.mp);
        }
}
