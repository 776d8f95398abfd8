// The ground of battles between heroes alone. The whole of it is in view, and parts of it appear as the
// battle goes through its stages.
#pragma once

#include "Classes/Logic/scene/IScene.h"

class TorchScene : public IScene {
public:
    void SetMap(engine::Ptr<NormalMap> map) override;
    void ResetAll() override;
    // What stands on the ground at a stage, from 0.
    void ShowMapNode(int stage);

private:
    std::multimap<int, int> m_groups;  // the stage from which it is there, and the map's node
};
