#include "Classes/Platform/GroundViewer.h"

#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/scene/PuzzleScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/TeamScene.h"
#include "engine/base/FormatText.h"
#include "engine/scene/Director.h"
#include "engine/scene/Keys.h"
#include "engine/text/Label.h"

using namespace engine;

namespace {

// What the modes' owners would uncover: the blocks of three rings.
void uncover(PuzzleScene& table) {
    constexpr int blocks = 49, kinds = 12, first = 101;
    std::vector<PuzzleScene::Puzzle> all;
    for (int i = 0; i < blocks; ++i) all.push_back({i, first + i * 7 % kinds, i % 11 == 5});
    table.AddPuzzle_Batch(all, {});
}

class Grounds : public Node, public TextInput {
public:
    Grounds() {
        for (int32_t step = 0; !StaticDB::Instance()->InitData(step);) {
        }
        show(StateRaid);
    }
    ~Grounds() override {
        if (attached() == this) attach(nullptr);
    }
    void onEnter() override {
        Node::onEnter();
        attach(this);
    }

    void insertText(const std::string& typed) override {
        for (char c : typed) m_typed = c >= '0' && c <= '9' ? m_typed + c : "";
        if (!m_typed.empty()) show(std::atoi(m_typed.c_str()));
    }
    void deleteBackward() override { m_typed.clear(); }

private:
    void show(int state) {
        const GameStateInfo& row = gameState(state);
        removeChildren();
        SceneManager* scenes = SceneManager::GetInstance();
        scenes->DeleteModes();
        if (IScene* scene = scenes->GetScene(row.stage, row.map); scene && scene->GetMapLayer()) {
            addChild(scene->GetMapLayer());
            if (auto* table = dynamic_cast<PuzzleScene*>(scene)) uncover(*table);
            if (auto* room = dynamic_cast<TeamScene*>(scene))
                for (int place : {5, 6, 9}) room->SetAreaEnabled(place, true);
        }
        auto* name = Label::create(formatText("%d · %s", state, std::string(row.name)), "Arial", 20);
        name->setPosition(Director::winSize().width / 2, 20);
        addChild(name, 1);
    }

    std::string m_typed;
};

class GroundViewer : public Application {
public:
    void launched() override {
        Node* scene = Node::create();
        scene->addChild(autoreleased(new Grounds));
        Director::runScene(scene);
    }
    void background() override {}
    void foreground() override {}
};

}  // namespace

std::unique_ptr<Application> makeGroundViewer() { return std::make_unique<GroundViewer>(); }
