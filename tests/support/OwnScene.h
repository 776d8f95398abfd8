// Runs a scene of the test's own. At the end the previous scene runs again, as other tests of the process
// need it.
#pragma once

#include "engine/scene/Director.h"
#include "engine/scene/Node.h"

class OwnScene {
public:
    OwnScene() { engine::Director::runScene(m_scene); }
    ~OwnScene() { engine::Director::runScene(m_before); }
    OwnScene(const OwnScene&) = delete;

    engine::Node* operator->() const { return m_scene; }
    operator engine::Node*() const { return m_scene; }

private:
    engine::Ptr<engine::Node> m_before{engine::Director::scene()};
    engine::Ptr<engine::Node> m_scene = engine::Ptr<engine::Node>::adopt(new engine::Node);
};
