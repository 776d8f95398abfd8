/*
 * Keeps a copy of the player's town in which each building is either on the layout's map or in
 * `m_store`. Copies are found by the ids of the originals at home, so a saved layout, keyed by id,
 * can be applied to a fresh copy at any time. Entering copies the town and loads a layout. An
 * attack saves and sends that layout, and waits under `m_asked`. If the server agrees, the town is
 * copied once more and put on the battle's map at the same places. Screens follow through
 * `changed`.
 */
#include "Classes/Logic/WorldBoss/WorldBossOnePlayer.h"

#include <algorithm>

#include "Classes/Battle/BattleHub.h"
#include "Classes/Battle/DefenceWaves.h"
#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Data/EventTables.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Player/Owners.h"
#include "Classes/Logic/WorldBoss/WorldBossMgr.h"
#include "Classes/Logic/scene/SceneHub.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/WorldBossOneScene.h"
#include "Classes/Logic/scene/life/GameAIManager.h"

WorldBossOnePlayer* GetWorldBossOnePlayer() { return WorldBossOnePlayer::Instance(); }

WorldBossOnePlayer* WorldBossOnePlayer::Instance() {
    // Never deleted, so the pointers that `InstallWorldBossTown` hands out stay valid until the
    // program ends.
    static auto* player = new WorldBossOnePlayer;
    return player;
}

WorldBossOneScene* WorldBossOnePlayer::scene() const {
    // Looked up at each call instead of stored, because the scene is deleted when the battle
    // begins.
    return SceneManager::GetInstance()->FindScene<WorldBossOneScene>(SceneKind::WorldBoss);
}

// --- Entering and fighting

void WorldBossOnePlayer::CreateWorldBossOneMap() {
    // After this the copies are neither on the map nor in the store. `LoadMapByIndex` puts them
    // all into the store first, and then lays them out, so it has to come last and needs the open
    // scene.
    copyHome();
    m_asked.release();
    LoadMapByIndex(0);
}

// The battle processor and the AI are shared with other modes, so they are stopped only if
// `m_fights` says that this town's battle is running. The base class comes last, because the loop
// over the scenes still needs the number of buildings.
void WorldBossOnePlayer::ResetAll() {
    if (m_fights) {
        m_fights = false;
        GameAIManager::Instance()->endBattle();
        SceneBattleProcessor::Instance()->EndBattle();
    }
    // While this town has no buildings, an open battle belongs to another mode.
    for (SceneKind kind : {SceneKind::WorldBoss, SceneKind::Battle})
        if (IScene* scene = SceneManager::GetInstance()->FindScene(kind); scene && GetBuildingCount())
            scene->ResetAll();
    m_store.clear();
    PlayerBase::ResetAll();
}

// Copies the player's town. Only some kinds of buildings can be used against the legion.
void WorldBossOnePlayer::copyHome() {
    // Without this, a second copy would be added to the buildings of the first.
    ResetAll();
    Player* home = GetMainPlayer();
    SetUserId(home->GetUserId());
    // Has to be copied before the loop, which takes each building's skin from it.
    buildingSkins = home->buildingSkins;
    copyHeroes();
    for (auto [id, original] : home->GetBuildingList()) {
        if (!worldTables().worldBosses().contains(original->GetBaseID())) continue;
        Building* copy = copyOf(*original);
        if (!copy) continue;
        copy->SetBuildSkinLvlInfo(buildingSkins.GetBuildSkinBindInfo(original->GetBaseID()));
        constexpr bool showOnMap = false;
        // A copy that the town doesn't accept has no owner, so it is destroyed here.
        if (!_addBuilding(copy, showOnMap)) GameObjectManager::Instance()->DestoryObject(copy);
    }
}

// Sends the places, then the heroes' posts, and only then the request to begin, so that the layout
// goes out ahead of the start. Does nothing while another battle request is waiting.
void WorldBossOnePlayer::AttackWorldBossMonster() {
    if (GetMainPlayer()->GetBattleRequest()) return;
    SaveMap();
    std::vector<WBBuildingPosInfo> places;
    std::vector<WBBuildingBindHero> posts;
    for (const auto& [id, place] : layoutOnMap()) {
        places.push_back({uint16_t(id), uint8_t(place.x), uint8_t(place.y)});
        // A building without heroes is sent with its place only.
        if (place.heroes.empty()) continue;
        WBBuildingBindHero& post = posts.emplace_back(WBBuildingBindHero{uint16_t(id)});
        for (int32_t hero : place.heroes) post.heroes[post.count++] = uint8_t(hero);
    }
    // Both exits come before `m_asked.take()`. Otherwise the town would wait for an answer to a
    // request that was never sent.
    if (places.empty()) return;
    if (!Battles::setOut({.type = BattleLegionDefence, .enemy = nullptr, .backSeconds = {}})) return;
    m_asked.take();
    RequestWorldBossBuildingPosInfo(places);
    RequestWorldBossBuildingBindHero(posts);
    RequestWorldBossLegionStart(LegionDefence, WorldBossMgr::leaderHeroes());
}

void WorldBossOnePlayer::Server_RespWorldBossLegionStart(bool begins) {
    // Released for a refusal, too, so that the player can try again. If he has left the layout's
    // map in the meantime, the battle isn't built.
    m_asked.release();
    if (begins && GameLogic::Instance()->GetState() == StateWorldBossMap) CreateWorldBossOneBattleMap();
    changed();
}

// Buildings that were in the store aren't part of the layout, so they don't get a place in the
// battle.
void WorldBossOnePlayer::CreateWorldBossOneBattleMap() {
    const BuildingLayout layout = layoutOnMap();  // read before `copyHome` clears the map
    copyHome();
    SceneManager::GetInstance()->DeleteScene(SceneKind::WorldBoss);
    prepareGround(GetMainPlayer()->GetSceneSkinId());
    SceneBattleInterface::Instance()->ReSetTeamId(GetUserId());
    // Set only after `copyHome`, whose `ResetAll` would clear it and end the battle.
    m_fights = true;
    // Only the first `MostLegionTowers` towers have crews.
    MSG_RESP_BUILDINGBINDHERO towers = emptyTowerList(GetUserId());
    for (const auto& [id, place] : layout) {
        Building* building = GetBuilding(id);
        // The copy was made anew from the player's home, which may no longer have this building.
        if (!building) continue;
        building->SetPos(uint16_t(place.x), uint16_t(place.y));
        // A building that binds a hero keeps his id as its stored value. Crews of towers go into
        // the list below instead.
        if (building->bindsHero() && !place.heroes.empty()) building->SetStored(float(place.heroes[0]));
        showBuilding(building);
        joinBattle(*building);
        // Skips only the crew: the building itself has already been shown and has joined the
        // battle.
        if (!building->takesCrew() || place.heroes.empty() || towers.count == MostLegionTowers) continue;
        MSG_BUILDINGBINDHERO& tower = towers.towers[towers.count++];
        tower.building = uint16_t(id);
        for (int32_t hero : place.heroes) tower.heroes[tower.count++] = uint8_t(hero);
    }
    Server_RespBuildingBindHero(towers);
    joinTowers(towers);
    Battles::begin({.state = StateWorldBossBattle, .enemy = this, .defenders = GetBattleHeros()});
}

// --- Layouts

BuildingLayout WorldBossOnePlayer::layoutOnMap() {
    BuildingLayout layout;
    if (!scene()) return layout;
    for (const auto& [building, cell] : scene()->GetAllBuilding())
        layout[building->GetID()] = {.heroes = heroesOf(*building),
                                     .key = building->GetID(),
                                     .building = building->GetBaseID(),
                                     .x = int32_t(cell.x),
                                     .y = int32_t(cell.y)};
    return layout;
}

// Covers all buildings of this town, also those in the store. One that is gone from the player's
// home gets no entry, and so stays in the store when the layout is loaded.
BuildingLayout WorldBossOnePlayer::homeLayout() const {
    BuildingLayout layout;
    Player* home = GetMainPlayer();
    for (auto [id, building] : GetBuildingList()) {
        const Building* original = home->GetBuilding(id);
        if (!original) continue;
        HeroIds heroes;
        const MSG_BUILDINGBINDHERO& tower = home->GeBuildingBindHero(id);
        // Heroes are kept in two ways at home: a single one as the building's stored value, a crew
        // in the tower's list. Both end up in the same list here.
        if (original->bindsHero()) heroes.push_back(int32_t(original->GetStored()));
        for (uint8_t hero : Message::entries(tower.heroes, tower.count)) heroes.push_back(hero);
        layout[id] = {.heroes = heroes,
                      .key = id,
                      .building = building->GetBaseID(),
                      .x = original->GetX(),
                      .y = original->GetY()};
    }
    return layout;
}

bool WorldBossOnePlayer::SaveMap() {
    UserLocalData* data = UserLocalData::Instance();
    // Fills the gap with empty layouts. With none saved and `m_index` 2, it adds slots 0 and 1,
    // and the layout itself then becomes slot 2.
    while (int(data->GetLayoutNum(LocalWorldBossOne)) < m_index)  // earlier slots have to exist, too
        data->UpdateLayout(LocalWorldBossOne, int(data->GetLayoutNum(LocalWorldBossOne)), {});
    const BuildingLayout layout = layoutOnMap();
    if (!data->UpdateLayout(LocalWorldBossOne, m_index, layout)) return false;
    // Runs after the update, so that the search already sees this slot as empty.
    if (layout.empty() && isDefault()) moveDefaultFromEmpty();
    data->FlushData(LocalWorldBossOne);
    return true;
}

// Makes the first layout that has buildings the default; if there is none, the first layout.
void WorldBossOnePlayer::moveDefaultFromEmpty() {
    UserLocalData* data = UserLocalData::Instance();
    int first = 0;
    // Counts down, so the lowest slot with buildings is the last to be assigned. If slots 1 and 2
    // have some, `first` becomes 2 and then 1.
    for (int slot = Layouts - 1; slot >= 0; --slot) {
        const BuildingLayout* layout = data->GetLayout(LocalWorldBossOne, slot);
        if (layout && !layout->empty()) first = slot;
    }
    data->SetIndex(LocalWorldBossOne, first);
}

void WorldBossOnePlayer::LoadMapByIndex(int index) {
    if (!scene()) return;
    // `lay` takes buildings out of the store, so all of them have to be there first.
    RemoveAllBuilding();
    // Wraps in both directions: 3 becomes 0, and -1 becomes (-1 + 3) % 3 = 2. Adding `Layouts`
    // keeps the remainder from being negative for -1.
    m_index = (index + Layouts) % Layouts;
    const BuildingLayout* saved = UserLocalData::Instance()->GetLayout(LocalWorldBossOne, m_index);
    const bool isNew = !saved || saved->empty();
    const BuildingLayout layout = isNew ? homeLayout() : *saved;
    for (const auto& [id, place] : layout) {
        Building* building = GetBuilding(id);
        // A building that doesn't fit stays in the store, and its heroes get no post.
        if (building && lay(*building, place.x, place.y)) post(*building, place.heroes);
    }
    // Stores the copy of the home, so that the next visit loads it as a saved layout.
    if (isNew) SaveMap();
    m_store.choose(0);
    changed();
}

bool WorldBossOnePlayer::isDefault() const {
    return UserLocalData::Instance()->GetIndex(LocalWorldBossOne) == m_index;
}

bool WorldBossOnePlayer::makeDefault() {
    if (isDefault() || !SaveMap()) return false;
    UserLocalData::Instance()->SetIndex(LocalWorldBossOne, m_index);
    // `SaveMap` has flushed already, but before the index was changed.
    UserLocalData::Instance()->FlushData(LocalWorldBossOne);
    changed();
    return true;
}

// --- The store

void WorldBossOnePlayer::choose(int key) {
    m_store.choose(key);
    changed();
}

// Places the chosen building. The hero who guards it at home is posted here, too, unless he already has
// another post.
bool WorldBossOnePlayer::placeChosen(int column, int row) {
    // The result is false only if no group is chosen or the map isn't open. A building that
    // doesn't fit still gives true, and stays in the store.
    const BuildingNode* group = m_store.chosen();
    if (!group || !scene()) return false;
    Building* building = group->buildings.begin()->second;
    scene()->NodeMoveEnd(false);
    if (!lay(*building, column, row)) return true;
    const Building* original = GetMainPlayer()->GetBuilding(building->GetID());
    const Hero* guard = original ? heroOn(*original) : nullptr;
    const bool isFree = guard && !guard->site && !guard->totem && !guard->tower;
    // An empty list leaves the building without a hero.
    post(*building, isFree ? HeroIds{guard->GetID()} : HeroIds{});
    changed();
    return true;
}

// Moves a building from the store to the map. If its cells aren't free, it stays in the store, and the result
// is false.
bool WorldBossOnePlayer::lay(Building& building, int column, int row) {
    constexpr bool select = false;
    const bool fits = scene()->AddBuilding(&building, select, column, row);
    scene()->takeMisplaced();  // clears the map's list of buildings that didn't fit
    // Taken out only once it is on the map, so that it is never missing from both or counted in
    // both.
    if (fits) m_store.take(building);
    return fits;
}

// Moves a building from the map to the store.
void WorldBossOnePlayer::putBack(Building& building) {
    // Frees the heroes, who could otherwise not be posted elsewhere while their building is in the
    // store.
    post(building, {});
    scene()->RemoveBuilding(&building);
    m_store.put(&building);
}

// Called when buildings were put back into the store. Selects a group in the store (0: none), and nothing on
// the map.
void WorldBossOnePlayer::selectInStore(int key) {
    m_store.sort();
    m_store.choose(key);
    // This also signals `changed`, so the callers don't have to.
    PickUpGameObject(nullptr);
}

void WorldBossOnePlayer::RemoveBuilding(Building* building) {
    if (!scene()) return;
    // If the building belongs to the selected row of walls, the whole row goes back, otherwise
    // just the building. The row is copied before the move ends and the map changes.
    std::vector<Building*> all = scene()->GetWallArray();
    if (std::find(all.begin(), all.end(), building) == all.end()) all = {building};
    scene()->NodeMoveEnd(false);
    for (Building* each : all)
        if (CheckBuildMove(each->GetID()) && !m_store.contains(*each)) putBack(*each);
    selectInStore(BuildingNode::keyOf(*building));
}

void WorldBossOnePlayer::RemoveAllBuilding() {
    if (!scene()) return;
    scene()->NodeMoveEnd(false);
    // Stored buildings remain in the town's list, so they have to be skipped here.
    for (auto [id, building] : GetBuildingList())
        if (!m_store.contains(*building)) putBack(*building);
    selectInStore(0);
}

void WorldBossOnePlayer::wallsLaid(const std::vector<Building*>& walls) {
    // The walls are on the map already; only the store still has to give them up.
    for (Building* wall : walls) m_store.take(*wall);
    changed();
}

// --- Functions of the base classes

void WorldBossOnePlayer::lookAt(Building& building) {
    INode* node = building.GetNode();
    if (!node || !scene()) return;
    constexpr float seconds = 0.2f;
    scene()->map()->CameraMoveTo(int(node->getPositionX()), int(node->getPositionY()), seconds);
    // Only a building that may be moved is handed to the map for moving. Others are just shown and
    // selected.
    if (CheckBuildMove(building.GetID())) scene()->MoveNode(node);
    PickUpGameObject(&building);
}

void WorldBossOnePlayer::PickUpGameObject(GameObject* object, bool wholeRow) {
    PlayerBase::PickUpGameObject(object, wholeRow);
    changed();
}

void WorldBossOnePlayer::MoveEndGameObject(GameObject* object, uint16_t x, uint16_t y) {
    object->SetPos(x, y);
    if (Building* building = GetBuilding(object->GetID())) follow(*building);
}

// Registers the same town wherever other code looks it up. Posts of heroes belong to the layout's
// state, the legion's waves to the battle's state, which is the one that
// `CreateWorldBossOneBattleMap` begins.
void InstallWorldBossTown() {
    WorldBossOnePlayer* town = GetWorldBossOnePlayer();
    Owners::on(OwnerKind::WorldBoss, town);
    SceneHub::get().worldBoss = town;
    HeroPosts::on(StateWorldBossMap, town);
    BattleHub& battles = BattleHub::get();
    battles.legionDamage = RequestWorldBossLegionAttackHP;
    battles.modes[StateWorldBossBattle].waves = legionWaves;
}
