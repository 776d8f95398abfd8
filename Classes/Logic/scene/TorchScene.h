// A map for battles between heroes. It is shown as a whole, as far as the window's shape allows. For
// best-of-three battles, parts of it only appear in later rounds.
#pragma once

#include "Classes/Logic/scene/IScene.h"

class TorchScene : public IScene {
public:
    void SetMap(engine::Ptr<NormalMap> map) override;
    void ResetAll() override;
    // Shows the nodes of a stage, counted from 0, and of all stages before it.
    void ShowMapNode(int stage);

private:
    std::multimap<int, int> m_groups;  // the stage at which a node appears, and its id on the map
};
