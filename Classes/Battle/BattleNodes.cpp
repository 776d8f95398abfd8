#include "Classes/Battle/BattleNodes.h"

#include "Classes/Battle/kernel/BattleView.h"
#include "Classes/Battle/kernel/UnitRows.h"
#include "Classes/Battle/video/VideoRecords.h"
#include "Classes/Data/Heroes.h"
#include "Classes/Data/Soldiers.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Object/GameState.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Object/HeroSpec.h"
#include "Classes/Logic/Object/Soldier.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Logic/scene/act/MagicPlayer.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/device/AudioManager.h"

using battle::Point;

namespace {

NormalMap* map() { return SceneManager::GetInstance()->GetCurMap(); }

INode* put(NormalMap* map, INode* node, GameObject& record, Point at, int facing, int moveType, int speed) {
    if (!node || !map) return nullptr;
    ActionPlayer* player = ActionPlayer::GetInstance();
    node->setPosition({at.x, at.y});
    player->RegisterRole(node);
    player->PlayAction(node, ActionStand, facing);
    map->AddNode(node, &record, moveType == battle::InAir ? LayerAbove : LayerByPosition, float(speed));
    return node;
}

INode* put(NormalMap* map, Hero& hero, Point at, int facing) {
    const T_HeroInfo* row = hero.GetHeroInfo();
    INode* node = row ? ActionPlayer::GetInstance()->GetHeroNode(&hero, ActionPlayer::WithGlow) : nullptr;
    if (!node) return nullptr;
    if (hero.companion) put(map, *hero.companion, at, facing);
    return put(map, node, hero, at, facing, row->Move_Type, row->Move_Speed);
}

}  // namespace

INode* BattleNodes::of(const CBaseObject& unit) {
    const GameObject* shown = GameObjectManager::Instance()->living(unit.gameObject);
    return shown ? shown->GetNode() : nullptr;
}

Soldier* BattleNodes::soldier(uint16_t id) {
    auto soldier = static_cast<Soldier*>(GameObjectManager::Instance()->CreateObject(ObjectSoldier, id));
    keepUntilHome(soldier);
    return soldier;
}

// --- Figures

INode* BattleNodes::add(Hero& hero, Point at, int facing) { return put(map(), hero, at, facing); }
INode* BattleNodes::add(NormalMap& map, Hero& hero, Point at, int facing) {
    return put(&map, hero, at, facing);
}

void BattleNodes::arrive(int number, Hero& hero, Point at, int facing) {
    IScene* scene = number == CurrentMap
                        ? SceneManager::GetInstance()->GetCurScene()
                        : SceneManager::GetInstance()->GetScene(SceneKind::HeroBattle, number);
    NormalMap* map = scene ? scene->GetMapLayer() : nullptr;
    if (put(map, hero, at, facing)) showLanding(*map, at);
}

void BattleNodes::showLanding(NormalMap& map, Point at) {
    constexpr int dust = 20141, sound = 4;
    if (g_bLowConfig) return;
    map.PlayOnce(dust, 0, {at.x, at.y + 1});  // drawn behind the figure
    AudioManager::Instance()->PlayEffect(sound);
}

INode* BattleNodes::add(Soldier& soldier, int level, Point at) {
    const T_SoldierInfo* row = soldier.GetSoldierInfo();
    if (!row) return nullptr;
    INode* node = ActionPlayer::GetInstance()->GetSoldierNode(&soldier, level);
    return put(map(), node, soldier, at, Facing::Down, row->Move_Type, row->Move_Speed);
}

void BattleNodes::place(const CBaseObject& unit) {
    if (INode* node = of(unit))
        ActionPlayer::GetInstance()->SetNodePosiont(node, float(unit.x), float(unit.y), unit.direction);
}

// A figure at (0, 0) is hidden.
void BattleNodes::remove(const CBaseObject& unit) {
    if (INode* node = of(unit)) ActionPlayer::GetInstance()->SetNodePosiont(node, 0, 0, 0);
}

int BattleNodes::strikeByLightning(const std::vector<const Hero*>& heroes) {
    constexpr int lightning = 1239, vanishes = 20195;
    NormalMap* ground = map();
    int hit = 0;
    for (const Hero* hero : heroes) {
        INode* node = hero->GetNode();
        if (!ground || !node || !node->isVisible()) continue;
        ++hit;
        const engine::Point at = node->getPosition();
        const auto hide = [ground, at, struck = engine::Weak<INode>(node)](INode* bolt) {
            if (INode* figure = struck) {
                figure->hidden = true;
                figure->setVisible(false);
            }
            ground->PlayOnce(vanishes, 0, at, LayerAbove);
            return ground->RemoveNode(bolt);
        };
        INode* bolt = ground->PlayOnce(lightning, 0, at, LayerAbove);
        bolt->SetPlayStopEvent(engine::bind(bolt, hide));
    }
    return hit;
}

Point BattleNodes::positionOf(const INode& node) {
    const engine::Point at = node.getPosition();
    return {float(int(at.x)), float(int(at.y))};
}

// --- Replays

void BattleNodes::prepareScene(int map) { SceneManager::GetInstance()->GetScene(SceneKind::Battle, map); }

// Returns the lowest level that the hero's fate can have. Videos only store in which range the level is: from
// 1, 20, 40 or 60.
static uint8_t fateLevelOf(const video::Init& entry) {
    using video::Init;
    const std::pair<uint8_t, uint8_t> levels[] = {
        {Init::Fate60, 60}, {Init::Fate40, 40}, {Init::Fate20, 20}, {Init::Fate1, 1}};
    for (auto [flag, level] : levels)
        if (entry.heroFlags & flag) return level;
    return 0;
}

static Hero* recordedHero(const CBaseObject& unit, const video::Init& entry) {
    Hero* hero = HeroSpec{.kind = unit.staticId,
                          .id = unit.objectId,
                          .level = unit.level,
                          .fateLevel = fateLevelOf(entry),
                          .protectorLevel = uint8_t(entry.heroFlags & video::Init::Guarded ? 1 : 0),
                          .peakLevel = uint16_t(entry.topLevel),
                          .soulArmsSkill = uint16_t(entry.heroFlags & video::Init::SoulArms ? 1 : 0)}
                     .makeForBattle();
    if (hero) hero->pet = unit.is(UnitType::Pet);
    return hero;
}

static Building* showBuilding(const CBaseObject& unit, const video::Init& entry) {
    IScene* scene = SceneManager::GetInstance()->GetCurScene();
    Building* building = Building::makeForBattle(unit.staticId, unit.primaryId, unit.level, entry.x, entry.y);
    if (!building || !scene) return building;
    building->SetSkinMarkID(entry.skin);
    building->SetStored(float(entry.value));  // a Carved Post stores the kind of its hero
    if (scene->AddBuilding(building)) scene->UpdateCapacity(building);
    const bool hasHeroes = entry.heroId;
    if (hasHeroes) scene->SetAdvancedStatus(building, battle::unpacked(entry.value));
    return building;
}

GameObject* BattleNodes::showRecorded(const CBaseObject& unit, const video::Init& entry) {
    const Point at{float(unit.x), float(unit.y)};
    if (unit.is(UnitType::Soldier)) {
        Soldier* record = soldier(unit.staticId);
        if (record && add(*record, unit.level, at) && unit.camp == CampAttacker) showLanding(*map(), at);
        return record;
    }
    if (unit.is(UnitType::Hero) || unit.is(UnitType::Pet)) {
        Hero* record = recordedHero(unit, entry);
        if (record) add(*record, at, unit.direction);
        return record;
    }
    if (unit.is(UnitType::Spell)) {
        const INode* node =
            MagicPlayer::GetInstance()->AddMagicNodeForReplay(unit.staticId, unit.level, {at.x, at.y});
        return node ? static_cast<GameObject*>(node->GetData()) : nullptr;
    }
    return unit.is(UnitType::Building) ? showBuilding(unit, entry) : nullptr;
}
