#include "Classes/Logic/scene/SceneManager.h"

#include "Classes/Logic/Object/GameState.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/ArenaScene.h"
#include "Classes/Logic/scene/BattleScene.h"
#include "Classes/Logic/scene/ConsortiaScene.h"
#include "Classes/Logic/scene/EditScene.h"
#include "Classes/Logic/scene/GuardScene.h"
#include "Classes/Logic/scene/PuzzleScene.h"
#include "Classes/Logic/scene/SceneHub.h"
#include "Classes/Logic/scene/TeamScene.h"
#include "Classes/Logic/scene/TorchScene.h"
#include "Classes/Logic/scene/WorldBossOneScene.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Logic/scene/act/EffectPlayer.h"
#include "Classes/Logic/scene/act/MagicPlayer.h"
#include "Classes/Logic/scene/map/MapManager.h"
#include "Classes/Logic/scene/map/SceneMap.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Platform/base/Globals.h"

namespace {

using engine::Ptr;

// On a modifiable map, buildings can be dragged. On a plain one, a held finger can tap again and again, to
// send troops.
enum class Form : uint8_t { Plain, Modifiable };

// A row with this `map` uses the map of the player's scene skin, unless the caller of `GetScene` passes
// another one.
constexpr int OwnSkin = 0;

struct SceneRow {
    SceneKind kind;
    Ptr<IScene> (*make)() = nullptr;
    Form form = Form::Plain;
    int map = OwnSkin;
    bool isFoughtOn = false;  // `ActionPlayer` is updated with it each frame
    bool waits = false;       // `LeaveScene` doesn't delete it
};

template <class Scene>
Ptr<IScene> make() {
    return Ptr<IScene>::adopt(new Scene);
}

constexpr SceneRow rows[] = {
    {.kind = SceneKind::None},
    {.kind = SceneKind::Home, .make = make<SelfScene>, .form = Form::Modifiable, .waits = true},
    {.kind = SceneKind::Battle, .make = make<BattleScene>, .isFoughtOn = true},
    {.kind = SceneKind::Arena, .make = make<ArenaScene>, .map = Maps::FairRing, .isFoughtOn = true},
    {.kind = SceneKind::LayoutEdit, .make = make<EditScene>, .form = Form::Modifiable},
    {.kind = SceneKind::HeroBattle, .make = make<TorchScene>, .map = Maps::Orchard, .isFoughtOn = true},
    {.kind = SceneKind::SandTable,
     .make = make<PuzzleScene>,
     .map = Maps::SandTable,
     .isFoughtOn = true,
     .waits = true},
    {.kind = SceneKind::Uncharted,
     .make = make<MazeScene>,
     .map = Maps::Moor,
     .isFoughtOn = true,
     .waits = true},
    {.kind = SceneKind::Guard,
     .make = make<GuardScene>,
     .form = Form::Modifiable,
     .map = Maps::HarvestField,
     .waits = true},
    {.kind = SceneKind::TeamRoom, .make = make<TeamScene>, .map = Maps::Allotments, .waits = true},
    {.kind = SceneKind::Territory, .make = make<ArenaScene>, .map = Maps::TwoCamps, .isFoughtOn = true},
    {.kind = SceneKind::WorldBoss, .make = make<WorldBossOneScene>, .form = Form::Modifiable, .waits = true},
    {.kind = SceneKind::Guild,
     .make = make<ConsortiaScene>,
     .form = Form::Modifiable,
     .map = Maps::ClubHill,
     .waits = true},
};
static_assert(std::size(rows) == SceneManager::Kinds);
// Checks that `rows` has a row for each kind, in order. `hasRowForEach` can't compare the values of an `enum
// class`.
static_assert([] {
    for (size_t i = 0; i < std::size(rows); ++i)
        if (size_t(rows[i].kind) != i) return false;
    return true;
}());

const SceneRow& rowOf(SceneKind kind) { return rows[size_t(kind)]; }

// Makes the map of a new scene; for `map` see `GetScene`.
Ptr<NormalMap> makeMap(const SceneRow& row, int map) {
    MapManager* maps = MapManager::GetInstance();
    if (!map) map = row.map;
    if (map == OwnSkin) map = maps->mapOfSkin(GetMainPlayer()->GetSceneSkinId());
    if (row.form == Form::Modifiable) return maps->GetMap<ModifyableMap>(map);
    return maps->GetMap(map);
}

}  // namespace

SceneHub& SceneHub::get() {
    static SceneHub hub;
    return hub;
}

SceneManager* SceneManager::GetInstance() {
    static auto* manager = new SceneManager;
    return manager;
}

SelfScene* SceneManager::GetSelfScene() {
    auto& home = m_scenes[size_t(SceneKind::Home)];
    if (!home) home = rowOf(SceneKind::Home).make();  // its map is loaded step by step
    return static_cast<SelfScene*>(home.get());
}

IScene* SceneManager::get(SceneKind kind, int map) {
    if (kind == SceneKind::Home) return GetSelfScene();
    const SceneRow& row = rowOf(kind);
    auto& scene = m_scenes[size_t(kind)];
    if (scene || !row.make) return scene;
    const Ptr<NormalMap> layer = makeMap(row, map);
    if (!layer) return nullptr;
    scene = row.make();
    scene->SetMap(layer);
    layer->ShowMapNode();
    if (row.isFoughtOn)
        scene->SetEnterFrameCallback(engine::bind(ActionPlayer::GetInstance(), &ActionPlayer::OnSchedule));
    return scene;
}

void SceneManager::DeleteScene(SceneKind kind) {
    const Ptr<IScene> scene = std::exchange(m_scenes[size_t(kind)], nullptr);
    if (!scene) return;
    if (rowOf(kind).isFoughtOn) ActionPlayer::GetInstance()->ClearActionList();
    MagicPlayer::GetInstance()->Clear();
    EffectPlayer::GetInstance()->Clear();
    scene->ResetAll();
    NormalMap* map = scene->GetMapLayer();
    if (map && map->runningActions() == 0) map->remove();  // a map that is fading removes itself
    if (g_RemoveUnusedTextures) NodeManager::GetInstance()->ReleaseUnusedTexture();
}

void SceneManager::LeaveScene(SceneKind kind) {
    if (!rowOf(kind).waits) DeleteScene(kind);
}

void SceneManager::DeleteModes() {
    for (const SceneRow& row : rows)
        if (row.kind != SceneKind::Home) DeleteScene(row.kind);
}

IScene* SceneManager::GetCurScene() {
    const SceneKind kind = gameState(gameState()).scene;
    // Scenes without a map of their own are made by the modes that choose their map.
    const bool isMadeByMode = kind != SceneKind::Home && rowOf(kind).map == OwnSkin;
    return isMadeByMode ? FindScene(kind) : GetScene(kind);
}

NormalMap* SceneManager::GetCurMap() {
    IScene* scene = GetCurScene();
    return scene ? scene->GetMapLayer() : nullptr;
}

bool SceneManager::NotInArenaScene() const {
    constexpr SceneKind kinds[] = {SceneKind::Arena, SceneKind::HeroBattle, SceneKind::SandTable,
                                   SceneKind::Territory};
    return std::none_of(std::begin(kinds), std::end(kinds),
                        [this](SceneKind kind) { return FindScene(kind); });
}

void SceneManager::InitCurScene() {
    NormalMap* map = GetCurMap();
    if (const AreaInfo* area = map ? map->grid().GetAreaInfo(MainArea) : nullptr)
        ActionPlayer::GetInstance()->InitCurMapInfo(area->CellWidth, area->CellHeight);
}
