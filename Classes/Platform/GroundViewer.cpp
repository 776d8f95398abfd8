#include "Classes/Platform/GroundViewer.h"

#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/scene/PuzzleScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/TeamScene.h"
#include "Classes/Logic/scene/TorchScene.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Logic/scene/map/MapManager.h"
#include "Classes/Logic/scene/map/SceneMap.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Platform/Features.h"
#include "engine/base/FormatText.h"
#include "engine/scene/Director.h"
#include "engine/scene/Keys.h"
#include "engine/text/Label.h"

using namespace engine;

namespace {

// Uncovers the blocks around the middle, as the Sand Table does during play.
void uncover(PuzzleScene& table) {
    constexpr int blocks = 7 * 7;  // the middle block, and three rings of blocks around it
    constexpr int pieceKinds = 12, firstPiece = 101;
    std::vector<PuzzleScene::Puzzle> all;
    for (int i = 0; i < blocks; ++i)  // a mix of all pieces, with some blocks that are disabled
        all.push_back({.block = i, .pieces = firstPiece + i * 7 % pieceKinds, .disabled = i % 11 == 5});
    table.AddPuzzle_Batch(all, {});
}

// Puts a hero on every position that the map has for heroes.
void addHeroes(NormalMap& map) {
    constexpr int martaRye = 10213;  // id of the node
    constexpr int slots = 10;        // of each side
    SceneMap* places = SceneMap::Instance();
    for (auto side : {MapSide::Left, MapSide::Right})
        for (int slot = 0; slot < slots; ++slot) {
            auto cell = places->GetHeroCell(map.GetMapId(), side, slot);
            if (const auto* square = places->GetArenaCell(map.GetMapId(), side, slot))
                cell = {float(square->x + square->w / 2), float(square->y + square->w / 2)};
            if (!cell) continue;
            INode* hero = NodeManager::GetInstance()->GetNode(martaRye);
            hero->setPosition(
                map.grid().GetMapPositionByCell(MainArea, int(cell->x), int(cell->y), CellPoint::Centre));
            ActionPlayer::GetInstance()->RegisterRole(hero);
            ActionPlayer::GetInstance()->PlayAction(
                hero, ActionStand, side == MapSide::Left ? Facing::DownRight : Facing::UpLeft);
            map.AddNode(hero, nullptr);
        }
}

// Loads the town at once, without the loading screen.
void loadTown(SelfScene& hill) {
    constexpr int noSkin = 0;
    hill.Init(MapManager::GetInstance()->mapOfSkin(noSkin));
    for (int32_t step = 0; !hill.LoadMap(step);) {
    }
    hill.map()->ShowMapNode();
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

    // Any sign but digits and the slash begins another number.
    void insertText(const std::string& typed) override {
        for (char c : typed) m_typed = (c >= '0' && c <= '9') || c == '/' ? m_typed + c : "";
        const size_t slash = m_typed.find('/');
        if (!m_typed.empty())
            show(std::atoi(m_typed.c_str()),
                 slash == m_typed.npos ? OwnMap : std::atoi(m_typed.c_str() + slash + 1));
    }
    void deleteBackward() override { m_typed.clear(); }

private:
    // Shows a game state on a map. `OwnMap`: on the map that belongs to the state.
    static constexpr int OwnMap = 0;
    void show(int state, int map = OwnMap) {
        const GameStateInfo& row = gameState(state);
        if (map == OwnMap) map = row.map;
        removeChildren();
        SceneManager* scenes = SceneManager::GetInstance();
        scenes->DeleteModes();
        if (row.stage == SceneKind::Home) loadTown(*scenes->GetSelfScene());
        if (IScene* scene = scenes->GetScene(row.stage, map); scene && scene->GetMapLayer()) {
            addChild(scene->GetMapLayer());
            addHeroes(*scene->GetMapLayer());
            constexpr int lastStage = 2;             // of the best-of-three map
            constexpr int openPlaces[] = {5, 6, 9};  // in a team's room: places with a floor
            if (auto* table = dynamic_cast<PuzzleScene*>(scene)) uncover(*table);
            if (auto* stage = dynamic_cast<TorchScene*>(scene)) stage->ShowMapNode(lastStage);
            if (auto* room = dynamic_cast<TeamScene*>(scene))
                for (int place : openPlaces) room->SetAreaEnabled(place, true);
        }
        auto* name = Label::create(formatText("%d · %s", state, std::string(row.name)), "Arial", 20);
        name->setPosition(Director::winSize().width / 2, 20);
        addChild(name, 1);
    }

    std::string m_typed;  // a state's number, and perhaps a map's: "9/32"
};

class GroundViewer : public Application {
public:
    void launched() override {
        InstallFeatures();
        Node* scene = Node::create();
        scene->addChild(autoreleased(new Grounds));
        Director::runScene(scene);
    }
    void background() override {}
    void foreground() override {}
};

}  // namespace

std::unique_ptr<Application> makeGroundViewer() { return std::make_unique<GroundViewer>(); }
