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

constexpr size_t MostHeroes = TerritoryBattleVideoEx::MostHeroes;  // of each side in a recorded battle
constexpr int64_t NoOwner = SceneBattleInterface::NoOwner;

void placeAt(HeroSpec& hero, Point at) { hero.x = uint16_t(at.x), hero.y = uint16_t(at.y); }

}  // namespace

BattleWatchPlayer* GetBattleWatchPlayer() {
    static auto* player = new BattleWatchPlayer;
    return player;
}

void BattleWatchPlayer::forgetHeroes() {
    for (Line& line : m_lines)
        for (Hero* hero : std::exchange(line, {}).heroes) {
            GameObjectManager::Instance()->DestoryObject(hero->companion);
            GameObjectManager::Instance()->DestoryObject(hero);
        }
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
    const std::vector<Hero*>& heroes = m_lines[camp].heroes;
    return {heroes.begin(), heroes.end()};
}

bool BattleWatchPlayer::IsLeftAttack() const { return m_matching.first.userId == ownId(); }

void BattleWatchPlayer::begin(uint32_t seed, int map) {
    SceneBattleProcessor::Instance()->EndBattle();
    if (auto* ground = SceneManager::GetInstance()->GetScene<ArenaScene>(SceneKind::Territory, map)) {
        ground->ResetAll();
        // Hides the squares on which players place heroes.
        for (auto side : {MapSide::Left, MapSide::Right}) ground->SetHeroBaseVisible(side, false);
    }
    // Sets the seed, but no mode, since the player only watches.
    SceneBattleInterface::Instance()->SetBattleMode(
        {.head = {}, .seed = seed, .target = MSG_RESP_BATTLE_OPERATION::OfBase});
    SceneBattleInterface::Instance()->InitRegionInfo(map);
}

void BattleWatchPlayer::addLine(E_Game_Camp_State camp, int64_t owner, const std::vector<HeroSpec>& heroes) {
    Line& line = m_lines[camp];
    line.owner = owner;
    for (const HeroSpec& spec : heroes)
        if (Hero* hero = spec.make()) {
            line.power += hero->GetPower();
            line.heroes.push_back(hero);
        }
}

void BattleWatchPlayer::enter(E_Game_Camp_State camp) {
    SceneBattleInterface* battles = SceneBattleInterface::Instance();
    const Line& line = m_lines[camp];
    battles->ReSetTeamId(line.owner);
    for (Hero* hero : line.heroes) SceneBattleBridge::Instance()->PushTerritoryHero(*hero, camp);
    battles->PushProtector(GameInstanceManager::GetProtectorData(heroes(camp)), camp, line.owner);
}

// --- Championship

void BattleWatchPlayer::StartChampionshipBattle(const MSG_RESP_HERO_CHAMPIONSHIP_BATTLE_MATCHING& message) {
    if (gameState() != StateMainCity) return;
    ResetAll();
    m_matching = message;
    const int map = m_matching.map;
    begin(m_matching.seed, map);

    SceneBattleProcessor* battle = SceneBattleProcessor::Instance();
    if (const auto* places = SceneMap::Instance()->GetBuildInfo(map, MapSide::Neither))
        for (size_t i = 0; i < places->size(); ++i) {
            const CBaseArenaBuildInfo& place = (*places)[i];
            battle->PushDungeonBuilding({.id = uint16_t(i),
                                         .x = place.x,
                                         .y = place.y,
                                         .level = uint8_t(std::max(place.level - 1, 0)),
                                         .staticId = place.NodeId});
        }
    // If the player is the first user, the attackers get his id as their owner, although they are the second
    // user's heroes; otherwise the defenders get it. It has to stay so, as all devices do the same.
    for (auto camp : {CampDefender, CampAttacker})
        addLine(camp, (camp == CampAttacker) == IsLeftAttack() ? ownId() : NoOwner,
                championshipFighters(championshipUser(camp), map, camp, battle->region.stage));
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
        // Places the hero in the middle of his square: in a cell's centre if the width is odd, else between
        // cells.
        const int half = (cell->w + 1) / 2;
        const bool hasMiddleCell = cell->w % 2;
        placeAt(spec, stage.GetMapPositionByCell(cell->x + half, cell->y + half, hasMiddleCell));
        fighters.push_back(spec);
    }
    return fighters;
}

void BattleWatchPlayer::DoChampionshipHeroEnter(E_Game_Camp_State camp) {
    enter(camp);
    // The sides face each other, whichever half of the map is theirs.
    constexpr int middle = battle::GridSize / 2;
    const SceneStage& stage = SceneBattleProcessor::Instance()->region.stage;
    const float centre = stage.GetMapPositionByCell(middle, middle, SceneStage::Centre).x;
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
    begin(video.seed, gameState(StateTerritoryWatch).map);

    const SceneStage& stage = SceneBattleProcessor::Instance()->region.stage;
    addLine(CampAttacker, ownId(), territoryFighters(video, CampAttacker, stage, skins));
    addLine(CampDefender, NoOwner, territoryFighters(video, CampDefender, stage, skins));
    const auto wounded = Message::entries(video.wounded, video.woundedCount);
    m_wounded.assign(wounded.begin(), wounded.end());
    m_woundedSide = video.woundedSide;
}

namespace {

// Gives a hero what he wore and had learned in the recorded battle.
void dress(HeroSpec& hero, const TerritoryBattleVideoEx::HeroEntry& entry, const uint32_t* skin) {
    hero.posyLevel = entry.posyLevel;
    hero.posys = entry.posys;
    hero.soulArms = entry.soulArms;
    hero.fateLevel = entry.fateLevel;
    if (skin) std::copy_n(skin, hero.skin.size(), hero.skin.begin());
    hero.protectorLevel = entry.protectorLevel;
    hero.peakLevel = entry.peakLevel;
}

// Places a hero at a numbered position of territory battles. False for an unknown number.
bool placeAtNumber(HeroSpec& hero, const SceneStage& stage, int position) {
    const T_Positon* cell = territoryTables().GetTerritoryBattlePos(uint8_t(position));
    if (!cell) return false;
    placeAt(hero, stage.GetMapPositionByCell(int(cell->PosX), int(cell->PosY), SceneStage::Centre));
    return true;
}

// Returns the monsters that defend a fort, with the gear that the video has for some of them.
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
        placeAtNumber(spec, stage, monster.position);
        if (i < video.defenderCount)
            dress(spec, video.defender(i), skins && i < MostHeroes ? skins[i] : nullptr);
        monsters.push_back(spec);
    }
    return monsters;
}

}  // namespace

std::vector<HeroSpec> territoryFighters(const TerritoryBattleVideoEx& video, E_Game_Camp_State camp,
                                        const SceneStage& stage,
                                        const TerritoryBattleVideoHeroAddAttr* skins) {
    constexpr int DefendersFrom = 10;  // added to the defenders' positions
    const bool attack = camp == CampAttacker;
    const uint32_t(*sideSkins)[8] = nullptr;
    if (skins) sideSkins = attack ? skins->attackers : skins->defenders;
    if (!attack && video.lineup) return monstersOf(video, stage, sideSkins);
    std::vector<HeroSpec> fighters;
    const size_t count = attack ? video.attackerCount : video.defenderCount;
    for (size_t i = 0; i < std::min(count, MostHeroes); ++i) {
        const auto entry = attack ? video.attackers[i] : video.defender(i);
        HeroSpec spec = HeroSpec::of(entry);
        spec.skillLevel = entry.skillLevel;
        spec.pet = {.kind = entry.pet, .id = entry.id, .level = entry.petLevel};
        if (!placeAtNumber(spec, stage, entry.position + (attack ? 0 : DefendersFrom))) continue;
        dress(spec, entry, sideSkins ? sideSkins[i] : nullptr);
        fighters.push_back(spec);
    }
    return fighters;
}

// Lets a wounded hero begin with the HP and MP that he had left.
static void weaken(const TerritoryBattleVideoEx::Wounded& wounded, E_Game_Camp_State camp) {
    using Change = QZ_Scene_Addtional;
    const std::pair<Change::Attribute, int32_t> left[] = {{Change::HP, wounded.hp}, {Change::MP, wounded.mp}};
    for (auto [attribute, value] : left)
        SceneBattleProcessor::Instance()->SetSceneAddtional(
            {.id = wounded.hero, .camp = uint8_t(camp), .attribute = attribute, .value = value});
}

void BattleWatchPlayer::DoTerritoryHeroEnter(E_Game_Camp_State camp) {
    enter(camp);
    using Video = TerritoryBattleVideoEx;
    const int side = camp == CampAttacker ? Video::WoundedAttackers : Video::WoundedDefenders;
    if (m_woundedSide != side) return;
    for (const Hero* hero : heroes(camp))
        for (const auto& wounded : m_wounded)
            if (wounded.hero == hero->GetID()) weaken(wounded, camp);
}
