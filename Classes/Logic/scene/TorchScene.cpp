#include "Classes/Logic/scene/TorchScene.h"

#include "Classes/Logic/Object/INode.h"
#include "Classes/Logic/scene/map/MapManager.h"

void TorchScene::SetMap(engine::Ptr<NormalMap> ground) {
    IScene::SetMap(std::move(ground));
    showWhole();
    for (const auto& [id, node] : MapManager::GetInstance()->GetMapNodes(GetMapId()))
        if (node.has("Group")) m_groups.emplace(node.i16("Group"), id);
    ShowMapNode(0);
}

void TorchScene::ResetAll() {
    IScene::ResetAll();
    ShowMapNode(0);
}

void TorchScene::ShowMapNode(int stage) {
    GetMapLayer()->ShowMapNode();
    for (auto [group, id] : m_groups)
        if (INode* node = GetMapLayer()->GetMapNode(id)) setShown(node, stage >= group);
}
