#include "Classes/Logic/scene/TorchScene.h"

#include "Classes/Data/Row.h"
#include "Classes/Logic/scene/INode.h"
#include "Classes/Logic/scene/map/MapManager.h"

void TorchScene::SetMap(engine::Ptr<NormalMap> ground) {
    IScene::SetMap(std::move(ground));
    showWhole();
    int index = 0;
    for (Row node : Row(MapManager::GetInstance()->GetMapXml(GetMapId())).child("Nodes")) {
        if (node.has("Group")) m_groups.emplace(node.i16("Group"), index);
        ++index;
    }
    ShowMapNode(0);
}

void TorchScene::ResetAll() {
    IScene::ResetAll();
    ShowMapNode(0);
}

void TorchScene::ShowMapNode(int stage) {
    GetMapLayer()->ShowMapNode();
    for (auto [group, index] : m_groups)
        if (INode* node = GetMapLayer()->GetMapNode(index)) {
            node->hidden = stage < group;
            node->setVisible(!node->hidden);
        }
}
