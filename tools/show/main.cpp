// Shows a described battle on the home hill: tools/battle --show FILE SEED, and the options of ./run.
#include <cstdio>
#include <filesystem>
#include <fstream>

#include "Classes/Battle/show/BattleShow.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Object/Soldier.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Logic/scene/act/MagicPlayer.h"
#include "Classes/Platform/Features.h"
#include "Classes/Widgets/D_Control.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/files/Files.h"
#include "engine/scene/Director.h"
#include "host/Desktop.h"
#include "host/JavaSide.h"
#include "tools/scenario/Scenario.h"

namespace {

constexpr int HomeHill = 7;

std::unique_ptr<Scenario> scenario;
uint32_t seed = 0;

class Field : public engine::Node {
public:
    Field() : m_battle(scenario->rows, *AStarWalk::Instance()) {
        auto* scenes = SceneManager::GetInstance();
        m_scene = static_cast<BaseScene*>(scenes->GetScene(SceneKind::Battle, HomeHill));
        GameLogic::Instance()->SetGameState(StateRaid);
        addChild(m_scene->map());
        constexpr float baseInView = 3400;  // map units
        m_scene->map()->SetZoomScale(engine::Director::winSize().width / baseInView, 0);
        m_scene->map()->CameraMoveTo(m_scene->map()->GetMapWidth() / 2, m_scene->map()->GetMapHeight() / 2,
                                     0);

        m_battle.views.add(&m_show);
        scenario->figure = [this](const CBaseObject& unit) { return figure(unit); };
        scenario->spell = [](int skill, battle::Point at) {
            MagicPlayer::GetInstance()->AddMagic(skill / 100, skill % 10, {at.x, at.y});
        };
        MagicPlayer::listeners.lands = [this](INode* node, int skill) {
            m_battle.magic.CastMagicFromPlayer(node, uint16_t(skill),
                                               {node->getPositionX(), node->getPositionY()});
        };
        MagicPlayer::listeners.ends = [this](INode* node, int) { m_battle.magic.StopMagicFromPlayer(node); };
        scenario->start(m_battle, seed);
        schedule(engine::bind(this, &Field::step), 1 / 30.f);
    }

private:
    void step(float) {
        if (!m_battle.IsEnd()) scenario->step(m_battle);
    }

    GameObject* figure(const CBaseObject& unit) {
        auto* objects = GameObjectManager::Instance();
        auto* player = ActionPlayer::GetInstance();
        if (unit.is(UnitType::Building)) {
            auto* building = static_cast<Building*>(objects->CreateObject(ObjectBuilding, unit.staticId));
            if (!building) return nullptr;
            building->SetLvl(uint8_t(std::max<int>(unit.level, 1)));
            building->SetPos(uint16_t(unit.x), uint16_t(unit.y));
            m_scene->AddBuilding(building);
            return building;
        }
        const bool hero = unit.is(UnitType::Hero);
        GameObject* object = objects->CreateObject(hero ? ObjectHero : ObjectSoldier, unit.staticId);
        if (!object) return nullptr;
        object->SetID(unit.objectId);
        if (hero) static_cast<Hero*>(object)->SetLvl(unit.level);
        INode* node = hero ? player->GetHeroNode(static_cast<Hero*>(object), true)
                           : player->GetSoldierNode(static_cast<Soldier*>(object), unit.level);
        node->setPosition(float(unit.x), float(unit.y));
        m_scene->map()->AddNode(node, object);
        player->PlayAction(node, ActionStand, unit.direction);
        return object;
    }

    SceneBattleProcessor m_battle;
    BattleShow m_show;
    BaseScene* m_scene;
};

class Show : public engine::Application {
public:
    void launched() override {
        engine::Node* scene = engine::Node::create();
        InstallFeatures();
        StaticDB::Instance()->Init();  // with the language's fonts
        D_UI::Instance()->Init(scene);
        g_bUiInit = false;  // no screen will be
        engine::Director::runScene(scene);
        scene->addChild(engine::autoreleased(new Field), -1);
    }
    void background() override {}
    void foreground() override {}
};

std::unique_ptr<engine::Application> makeShow() { return std::make_unique<Show>(); }

int fail(const std::string& problem) {
    std::fprintf(stderr, "tools/battle --show FILE SEED: %s\n", problem.c_str());
    return 2;
}

}  // namespace

int main(int argc, char** argv) {
    std::ifstream file(argc > 2 ? argv[1] : "");
    if (!file) return fail(argc > 2 ? "can't read the file" : "shows a battle on the home hill");
    Options options;
    if (std::string problem = options.read({argv + 3, argv + argc}, {}); !problem.empty())
        return fail(problem);
    try {
        scenario = std::make_unique<Scenario>(file);
    } catch (const std::runtime_error& error) {
        return fail(error.what());
    }
    seed = uint32_t(std::strtoul(argv[2], nullptr, 10));

    const std::filesystem::path build =
        std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path();
    const std::string data = options.data.empty() ? build / "data" : std::filesystem::path(options.data);
    engine::makeFolder(data);
    engine::hostFolders(options.assets.empty() ? build / "assets" : std::filesystem::path(options.assets),
                        data);
    JavaSide java(data + "/device");
    engine::setJavaHost(&java);
    Desktop desktop(options);
    if (std::string problem = desktop.open(); !problem.empty()) return fail("no picture: " + problem);
    return desktop.run(makeShow, java);
}
