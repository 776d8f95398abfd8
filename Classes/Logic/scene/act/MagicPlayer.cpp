#include "Classes/Logic/scene/act/MagicPlayer.h"

#include <algorithm>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/MagicTables.h"
#include "Classes/Data/Row.h"
#include "Classes/Data/SkillTables.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Object/GameState.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/act/ActionListController.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Logic/scene/act/EffectPlayer.h"
#include "Classes/Logic/scene/act/PathRender.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/device/AudioManager.h"
#include "engine/scene/Director.h"
#include "engine/scene/Scheduler.h"

using namespace engine;

namespace {

constexpr int BehindUnits = -1;  // drawing order of what is shown while a spell falls

NormalMap* battleMap() {
    IScene* scene = SceneManager::GetInstance()->FindScene(SceneKind::Battle);
    return scene ? scene->GetMapLayer() : nullptr;
}

// Whether the mode has a battle screen of its own, which doesn't need `begins`.
bool hasOwnScreen() { return gameState() == StateCoopRoom || gameState() == StateCampBoss; }

// Plays the sound of a spell that has landed, unless its drops play it.
void startSound(ActiveSpell& spell) {
    const SpellLook& look = spell.look;
    if (look.sound <= 0 || look.soundMode == SpellLook::SoundOfDrops) return;
    const bool isLoop = look.soundMode == SpellLook::SoundLasts;
    const int handle = AudioManager::Instance()->PlayEffect(uint16_t(look.sound), isLoop);
    if (isLoop) spell.soundLoop = handle;
}
void stopSound(const ActiveSpell& spell) {
    if (spell.soundLoop > 0) AudioManager::Instance()->StopEffect(spell.soundLoop);
}

SpellLook readLook(int spell, const Row& row) {
    SpellLook look;
    look.spell = spell;
    look.level = row.u8("level");
    look.kind = row.u8("Type");
    look.node = row.i32("NodeId");
    look.nodeLevel = row.u8("NodeLevel");
    look.scale = row.u8("Scale");
    look.layer = row.i8("LayerId");
    look.visible = row.i32("Visible") == 1;
    look.castList = row.i32("EffectId");
    look.sceneEffect = row.i32("FullSceneEffect");
    for (size_t i = 0; i < look.p.size(); ++i) {
        const std::string name = "p" + std::to_string(i);
        if (!row.has(name.c_str())) break;
        look.p[i] = row.f32(name.c_str());
    }
    if (const T_MagicInfo* magic = magicTables().GetMagicInfo(uint16_t(look.spell))) {
        look.sound = magic->SoundID;
        look.soundMode = magic->BroadcastID;
    }
    if (const T_MagicLvlInfo* level =
            magicTables().GetMagicLvlInfo(uint8_t(look.spell), uint8_t(look.level))) {
        constexpr float longer = 0.2f;  // seconds that a spell stays on the map after the time in its table
        look.skill = level->SkillID;
        look.duration = float(level->MagicTime) + longer;
    }
    return look;
}

}  // namespace

MagicPlayer* MagicPlayer::GetInstance() {
    static auto* player = new MagicPlayer;
    return player;
}

MagicPlayer::MagicPlayer() {
    const auto file = Tinyxml_loader::LoadDescription("xml/magic/MagicList.xml");
    for (Row spell : Row(file))
        for (Row level : spell) {
            const SpellLook look = readLook(spell.i32("Id"), level);
            m_looks[{look.spell, look.level}] = look;
        }
    Scheduler::schedule(bind(this, &MagicPlayer::OnFrame));
}

const SpellLook* MagicPlayer::find(int spell, int level) const {
    auto look = m_looks.find({spell, level});
    return look == m_looks.end() ? nullptr : &look->second;
}

// --- Casting

void MagicPlayer::AddMagic(int id, int level, Point at) {
    const SpellLook* look = find(id, level);
    if (!look) return;
    if (listeners.falls) listeners.falls(id, level, at);
    m_isReplay = false;
    if (look->castList && !g_bLowConfig) {
        const auto land = bind(this, [this, look, at] {
            if (!m_isReplay) _AddMagic(*look, at);  // a replay may have begun since the cast
        });
        ActionListController::GetInstance()->PlayFreeAction(look->castList, at, BehindUnits, land);
    } else {
        _AddMagic(*look, at);
    }
    if (look->sceneEffect) EffectPlayer::GetInstance()->Play(nullptr, look->sceneEffect);
}

void MagicPlayer::preload(int spell, int level) const {
    const SpellLook* look = find(spell, level);
    if (!look) return;
    ActionListController::GetInstance()->preload(look->castList);
    NodeManager::GetInstance()->preload(look->node, look->nodeLevel);
}

void MagicPlayer::AddMagicForReplay(int id, int level, Point at) {
    const SpellLook* look = find(id, level);
    if (!look) return;
    m_isReplay = true;
    ActionListController::GetInstance()->PlayFreeAction(look->castList, at, BehindUnits);
    if (look->sceneEffect) EffectPlayer::GetInstance()->Play(nullptr, look->sceneEffect);
}

INode* MagicPlayer::AddMagicNodeForReplay(int id, int level, Point at) {
    const SpellLook* look = find(id, level);
    m_isReplay = true;
    return look ? _AddMagic(*look, at) : nullptr;
}

INode* MagicPlayer::_AddMagic(const SpellLook& look, Point at) {
    NormalMap* map = battleMap();
    INode* node = map ? NodeManager::GetInstance()->GetNode(look.node, look.nodeLevel) : nullptr;
    if (!node) return nullptr;
    if (!hasOwnScreen() && listeners.begins) listeners.begins(look.spell, look.level);

    auto* object =
        static_cast<Magic*>(GameObjectManager::Instance()->CreateObject(ObjectMagic, uint16_t(look.spell)));
    keepUntilHome(object);
    if (object) object->level = look.level;
    const Spell spell = ActiveSpell::make(look);
    spell->node = node;
    spell->object = object;
    node->setPosition(at);
    map->AddNode(node, object, look.layer);
    m_running.push_back(spell);
    spell->begin(*map);

    if (look.scale) node->setScale(node->getScale() * float(look.scale));
    node->hidden = !look.visible;
    node->setVisible(look.visible);
    const T_SkillInfo* skill = skillTables().GetSkillInfo(uint16_t(look.skill));
    const bool hasBuff = skill && skill->MagicLastTime > 0;
    if (hasBuff) node->setTag(ActiveSpell::WaitsForItsBuff);
    updateSteering();
    if (!m_isReplay && listeners.lands) listeners.lands(node, look.skill);
    startSound(*spell);
    return node;
}

// --- Active spells

void MagicPlayer::OnFrame(float dt) {
    constexpr float frame = 0.03f;  // seconds that each frame counts, however long it takes
    NormalMap* map = battleMap();
    if (m_running.empty() || !map) return;
    const std::vector<Spell> running = m_running;  // listeners may cast or clear spells
    for (const Spell& spell : running) {
        if (spell->over) continue;
        spell->elapsed += frame * float(ActionPlayer::GetInstance()->GetSpeedUp());
        const bool isDue = spell->look.duration > 0 && spell->elapsed >= spell->look.duration;
        if (isDue && spell->node->getTag() != ActiveSpell::WaitsForItsBuff)
            end(*spell);
        else
            spell->step(*map, dt);
    }
    const size_t ended = std::erase_if(m_running, [](const Spell& spell) { return spell->over; });
    if (ended == 0) return;
    if (!IsPlaying() && gameState() != StateCampBoss && listeners.allOver) listeners.allOver();
    updateSteering();
}

void MagicPlayer::end(ActiveSpell& spell) {
    spell.over = true;
    if (!m_isReplay && listeners.ends) listeners.ends(spell.node, spell.look.skill);
    if (NormalMap* map = battleMap()) {
        map->RemoveNode(spell.node);
        for (const auto& companion : spell.companions) map->RemoveNode(companion);
    }
    GameObjectManager::Instance()->DestoryObject(spell.object);
    if (spell.look.sceneEffect) EffectPlayer::GetInstance()->RemoveEffect(spell.look.sceneEffect);
    stopSound(spell);
}

// --- Steering

// Lets the player draw paths while a spell needs that, and turns on the sensor for tilting while a spell
// needs it. While `m_isReplay` is set, no paths can be drawn, and the sensor stays as it is.
void MagicPlayer::updateSteering() {
    if (NormalMap* map = m_isReplay ? nullptr : battleMap())
        map->setAccelerometerEnabled(
            std::ranges::any_of(m_running, [](const Spell& spell) { return spell->isTilted(); }));
    // While `OnFrame` runs, `m_running` may contain spells that are over. For the sensor these spells still
    // count, but `OnFrame` calls this function again when it has removed them.
    const bool needsPaths = !m_isReplay && std::ranges::any_of(m_running, [](const Spell& spell) {
        return !spell->over && spell->walks();
    });
    if (needsPaths == bool(m_render)) return;
    if (needsPaths) {
        constexpr int aboveTheMap = 100;
        m_render = PathRender::create();
        m_render->SetRendMoveEvent(bind(this, &MagicPlayer::OnRenderMove));
        m_render->SetRendMoveEndEvent(bind(this, &MagicPlayer::OnRenderMoveEnd));
        if (NormalMap* map = battleMap(); map && map->getParent())
            map->getParent()->addChild(m_render, aboveTheMap);
    } else {
        OnRenderMoveEnd();
        m_render->remove();
        m_render = nullptr;
    }
}

void MagicPlayer::OnAccelerateEvent(float x, float y) {
    for (const Spell& spell : m_running) spell->tilt({x, y});
}

void MagicPlayer::MoveMagicNode(INode* node, float seconds, Point to) {
    const auto spell = std::ranges::find(m_running, node, [](const Spell& one) { return one->node.get(); });
    if (spell != m_running.end()) (*spell)->sendTo(to, seconds);
}

bool MagicPlayer::OnTouchDown(int x, int y) {
    NormalMap* map = battleMap();
    if (m_isReplay || !map || !m_render || m_render->IsRending()) return false;
    for (const Spell& spell : m_running) {
        if (!spell->walks() || !NormalMap::NodeTouched(spell->node, {float(x), float(y)})) continue;
        map->SetOffsetStatus(true);
        m_selected = spell->node.get();
        ActionPlayer::GetInstance()->Stop(spell->node);
        ActionPlayer::GetInstance()->ClearPath(spell->node);
        m_render->StartRender();
        return true;
    }
    return false;
}

void MagicPlayer::OnRenderMove(Point window) {
    constexpr size_t mostPoints = 45;  // the most points of a path that a spell still has to walk
    NormalMap* map = battleMap();
    const NodeMoveState* move = m_selected ? m_selected->GetMoveState() : nullptr;
    if (!map || !move) return;
    if (move->path.size() >= mostPoints) return m_render->PauseRender();
    const Point at = map->ScenePointToMapPoint(window);
    ActionPlayer::GetInstance()->AddMovePoint(m_selected, at.x, at.y);
}

void MagicPlayer::OnRenderMoveEnd() {
    if (NormalMap* map = battleMap()) map->SetOffsetStatus(false);
}

// --- The end

bool MagicPlayer::IsPlaying() const {
    constexpr float longest = 180;  // seconds
    return std::any_of(m_running.begin(), m_running.end(), [](const Spell& spell) {
        return spell->look.duration > 0 && spell->look.duration < longest;
    });
}

void MagicPlayer::Clear() {
    for (const Spell& spell : m_running) {
        spell->over = true;
        stopSound(*spell);
    }
    m_running.clear();
    updateSteering();
    m_isReplay = false;
}
