#include "Classes/Logic/scene/SceneManager.h"

#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/scene/BattleScene.h"
#include "Classes/Logic/scene/EditScene.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Logic/scene/act/EffectPlayer.h"
#include "Classes/Logic/scene/act/MagicPlayer.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Platform/base/Globals.h"

namespace {
bool isFoughtOn(SceneKind kind) {
    using enum SceneKind;
    return kind == Battle || kind == Arena || kind == HeroBattle || kind == SandTable || kind == Uncharted ||
           kind == Territory;
}

void prepare(SceneKind kind, NormalMap& map) {
    map.ShowMapNode();
    if (isFoughtOn(kind))
        map.SetEnterFrameEvent(engine::bind(ActionPlayer::GetInstance(), &ActionPlayer::OnSchedule));
}

}  // namespace

SceneManager* SceneManager::GetInstance() {
    static auto* manager = new SceneManager;
    return manager;
}

SelfScene* SceneManager::GetSelfScene() { return static_cast<SelfScene*>(GetScene(SceneKind::Home, 0)); }

IScene* SceneManager::GetScene(SceneKind kind, int map) {
    auto& scene = m_scenes[kind];
    if (scene) return scene;
    if (kind == SceneKind::Home) {
        scene = engine::Ptr<IScene>::adopt(new SelfScene);
    } else if (kind == SceneKind::LayoutEdit) {
        auto editor = engine::Ptr<EditScene>::adopt(new EditScene);
        editor->Init(map);
        scene = editor;
    } else if (kind == SceneKind::Battle) {
        auto battle = engine::Ptr<BattleScene>::adopt(new BattleScene);
        battle->Init(map);
        scene = battle;
    } else {
        auto base = engine::Ptr<BaseScene>::adopt(new BaseScene);
        if (base->Init(map)) prepare(kind, *base->GetMapLayer());
        scene = base;
    }
    return scene;
}

IScene* SceneManager::FindScene(SceneKind kind) const {
    auto scene = m_scenes.find(kind);
    return scene == m_scenes.end() ? nullptr : scene->second.get();
}

void SceneManager::DeleteScene(SceneKind kind) {
    auto scene = m_scenes.extract(kind);
    if (scene.empty()) return;
    if (isFoughtOn(kind)) {
        ActionPlayer::GetInstance()->ClearActionList();
        MagicPlayer::GetInstance()->Clear();
        EffectPlayer::GetInstance()->Clear();
    }
    scene.mapped()->ResetAll();
    if (NormalMap* map = scene.mapped()->GetMapLayer()) map->remove();
    scene = {};
    if (g_RemoveUnusedTextures) NodeManager::GetInstance()->ReleaseUnusedTexture();
}

IScene* SceneManager::GetCurScene() {
    const SceneKind kind = gameState(GameLogic::Instance()->GetState()).scene;
    switch (kind) {
        case SceneKind::Arena: return GetScene(kind, 6);
        case SceneKind::HeroBattle: return GetScene(kind, 8);
        case SceneKind::SandTable: return GetScene(kind, 9);
        case SceneKind::Territory: return GetScene(kind, 16);
        case SceneKind::Guild: return GetScene(kind, 18);
        case SceneKind::Uncharted: return GetScene(kind, 26);
        case SceneKind::Home: return GetSelfScene();
        default: return FindScene(kind);
    }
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
    if (const AreaInfo* area = map ? map->grid().GetAreaInfo(0) : nullptr)
        ActionPlayer::GetInstance()->InitCurMapInfo(area->CellWidth, area->CellHeight);
}
