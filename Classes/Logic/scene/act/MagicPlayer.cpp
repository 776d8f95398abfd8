#include "Classes/Logic/scene/act/MagicPlayer.h"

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
#include "Classes/Logic/scene/node/NodeAnimator.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/device/AudioManager.h"
#include "engine/actions/Actions.h"
#include "engine/base/Random.h"
#include "engine/scene/Director.h"
#include "engine/scene/Scheduler.h"

using namespace engine;

namespace {

constexpr int OfSpell = 1000;         // key: spell x 1000 + level
constexpr int WaitsForItsBuff = 901;  // tag of a spell that ends with its skill's buff
constexpr size_t LongestWay = 45;     // most points of a drawn path
constexpr float StandStill = 9999;    // seconds that one picture is shown while the spell doesn't move

// Indices of a spell's values in `p`, by its type. `Every` and pictures are in seconds, `Speed` is for a
// fully tilted device.
enum : size_t { SpeedX = 0, SpeedY = 1 };  // of flyers and troops
namespace FlyerAt {
enum : size_t { TiltSetsPace = 2, FastPicture, SlowPicture };
enum : size_t { Trail = 5, TrailEvery, TrailX, TrailY, Companion, CompanionX, CompanionY };
}  // namespace FlyerAt
namespace WalkerAt {
enum : size_t { Speed, Steams, Steam, SteamsEvery };
}
namespace RainAt {
enum : size_t { Least, More, Every, Height, FromX, ToX, ToY, Splash, SplashList, SplashOrder };
enum : size_t { SpeedX = 10, SpeedY, Drop, DropLevel, Spread, StaysThere, ScaleX, ScaleY };
}  // namespace RainAt
namespace TroopAt {
enum : size_t { Count = 2, Companion, FirstLevel };
}

float either() { return 2 * random01() - 1; }

NormalMap* battleMap() {
    IScene* scene = SceneManager::GetInstance()->FindScene(SceneKind::Battle);
    return scene ? scene->GetMapLayer() : nullptr;
}
float speed() { return float(ActionPlayer::GetInstance()->GetSpeedUp()); }
E_Game_State state() { return E_Game_State(gameState()); }

}  // namespace

MagicPlayer* MagicPlayer::GetInstance() {
    static auto* player = new MagicPlayer;
    return player;
}

MagicPlayer::MagicPlayer() {
    auto file = Tinyxml_loader::LoadDescription("xml/magic/MagicList.xml");
    for (Row spell : Row(file))
        for (Row row : spell) {
            MagicInfo info;
            info.spell = spell.i32("Id");
            info.level = row.u8("level");
            info.type = row.u8("Type");
            info.node = row.i32("NodeId");
            info.nodeLevel = row.u8("NodeLevel");
            info.scale = row.u8("Scale");
            info.layer = row.i8("LayerId");
            info.visible = row.i32("Visible") == 1;
            info.castList = row.i32("EffectId");
            info.sceneEffect = row.i32("FullSceneEffect");
            for (size_t i = 0; i < info.p.size(); ++i) {
                const std::string name = "p" + std::to_string(i);
                if (!row.has(name.c_str())) break;
                info.p[i] = row.f32(name.c_str());
            }
            if (const T_MagicInfo* magic = magicTables().GetMagicInfo(uint16_t(info.spell))) {
                info.sound = magic->SoundID;
                info.soundMode = magic->BroadcastID;
            }
            if (const T_MagicLvlInfo* level =
                    magicTables().GetMagicLvlInfo(uint8_t(info.spell), uint8_t(info.level))) {
                info.skill = level->SkillID;
                info.duration = float(level->MagicTime) + 0.2f;
            }
            m_spells[info.spell * OfSpell + info.level] = info;
        }
    Scheduler::schedule(bind(this, &MagicPlayer::OnFrame));
}

const MagicPlayer::MagicInfo* MagicPlayer::find(int spell, int level) const {
    auto info = m_spells.find(spell * OfSpell + level);
    return info == m_spells.end() ? nullptr : &info->second;
}

// --- Casting

void MagicPlayer::AddMagic(int id, int level, Point at) {
    const MagicInfo* info = find(id, level);
    if (!info) return;
    if (listeners.falls) listeners.falls(id, level, at);
    m_replay = false;
    if (!info->castList || g_bLowConfig)
        _AddMagic(*info, at);
    else
        ActionListController::GetInstance()->PlayFreeAction(info->castList, at, -1,
                                                            bind(this, [this, info, at] {
                                                                if (!m_replay) _AddMagic(*info, at);
                                                            }));
    if (info->sceneEffect) EffectPlayer::GetInstance()->Play(nullptr, info->sceneEffect);
}

void MagicPlayer::preload(int spell, int level) const {
    const MagicInfo* info = find(spell, level);
    if (!info) return;
    ActionListController::GetInstance()->preload(info->castList);
    NodeManager::GetInstance()->preload(info->node, info->nodeLevel);
}

void MagicPlayer::AddMagicForReplay(int id, int level, Point at) {
    const MagicInfo* info = find(id, level);
    if (!info) return;
    m_replay = true;
    ActionListController::GetInstance()->PlayFreeAction(info->castList, at, -1);
    if (info->sceneEffect) EffectPlayer::GetInstance()->Play(nullptr, info->sceneEffect);
}

INode* MagicPlayer::AddMagicNodeForReplay(int id, int level, Point at) {
    const MagicInfo* info = find(id, level);
    m_replay = true;
    return info ? _AddMagic(*info, at) : nullptr;
}

INode* MagicPlayer::_AddMagic(const MagicInfo& info, Point at) {
    NormalMap* map = battleMap();
    INode* node = map ? NodeManager::GetInstance()->GetNode(info.node, info.nodeLevel) : nullptr;
    if (!node) return nullptr;
    if (state() != StateCoopRoom && state() != StateCampBoss && listeners.begins)
        listeners.begins(info.spell, info.level);

    auto* object =
        static_cast<Magic*>(GameObjectManager::Instance()->CreateObject(ObjectMagic, uint16_t(info.spell)));
    keepUntilHome(object);
    if (object) object->level = info.level;
    auto spell = std::make_shared<Running>(Running{&info, node, object});
    spell->bounds = {float(map->GetMapWidth()), float(map->GetMapHeight())};
    node->setPosition(at);
    map->AddNode(node, object, info.layer, info.type == Walker ? info.p[WalkerAt::Speed] : 0);
    m_running.push_back(spell);
    begin(*spell, *map, at);

    if (info.scale) node->setScale(node->getScale() * float(info.scale));
    node->hidden = !info.visible;
    node->setVisible(info.visible);
    const T_SkillInfo* skill = skillTables().GetSkillInfo(uint16_t(info.skill));
    if (skill && skill->MagicLastTime > 0) node->setTag(WaitsForItsBuff);
    updateSteering();
    if (!m_replay && listeners.lands) listeners.lands(node, info.skill);
    if (info.sound > 0 && info.soundMode != SoundOfDrops) {
        const int handle =
            AudioManager::Instance()->PlayEffect(uint16_t(info.sound), info.soundMode == SoundLasts);
        if (info.soundMode == SoundLasts) spell->loop = handle;
    }
    return node;
}

void MagicPlayer::begin(Running& spell, NormalMap& map, Point at) {
    const MagicInfo& info = *spell.info;
    const auto& p = info.p;
    if (info.type == Walker) {
        ActionPlayer::GetInstance()->RegisterRole(spell.node);
        ActionPlayer::GetInstance()->PlayAction(spell.node, ActionStand, 0);
        return;
    }
    spell.node->Play(0);
    if (info.type == Flyer) {
        spell.timer = p[FlyerAt::TrailEvery];
        if (p[FlyerAt::Companion] > 0)
            addCompanion(spell, map, int(p[FlyerAt::Companion]), 1,
                         at + Point{p[FlyerAt::CompanionX], p[FlyerAt::CompanionY]}, LayerAbove);
    } else if (info.type == Rain) {
        CreatType3Node(spell, map);
    } else if (info.type == Troop) {
        const size_t end = TroopAt::FirstLevel + size_t(std::max(p[TroopAt::Count], 0.f));
        for (size_t level = TroopAt::FirstLevel; level < std::min(end, p.size()); ++level)
            addCompanion(spell, map, int(p[TroopAt::Companion]), int(p[level]), at, LayerByPosition);
    }
}

INode* MagicPlayer::addCompanion(Running& spell, NormalMap& map, int id, int level, Point at, int layer) {
    INode* node = NodeManager::GetInstance()->GetNode(id, level);
    if (!node) return nullptr;
    node->setPosition(at);
    map.AddNode(node, nullptr, layer);
    node->Play(0);
    spell.companions.emplace_back(node);
    return node;
}

// --- Active spells

void MagicPlayer::OnFrame(float dt) {
    constexpr float frame = 0.03f;  // the same on all devices, since replays end spells by counting frames
    NormalMap* map = battleMap();
    if (m_running.empty() || !map) return;
    const std::vector<Spell> running = m_running;
    for (const Spell& spell : running) {
        if (spell->over) continue;
        spell->elapsed += frame * speed();
        const bool due = spell->info->duration > 0 && spell->elapsed >= spell->info->duration;
        if (due && spell->node->getTag() != WaitsForItsBuff)
            end(*spell);
        else
            step(*spell, *map, dt);
    }
    if (!std::erase_if(m_running, [](const Spell& spell) { return spell->over; })) return;
    if (!IsPlaying() && state() != StateCampBoss && listeners.allOver) listeners.allOver();
    updateSteering();
}

void MagicPlayer::end(Running& spell) {
    spell.over = true;
    if (!m_replay && listeners.ends) listeners.ends(spell.node, spell.info->skill);
    if (NormalMap* map = battleMap()) {
        map->RemoveNode(spell.node);
        for (const auto& companion : spell.companions) map->RemoveNode(companion);
    }
    GameObjectManager::Instance()->DestoryObject(spell.object);
    if (spell.info->sceneEffect) EffectPlayer::GetInstance()->RemoveEffect(spell.info->sceneEffect);
    if (spell.loop > 0) AudioManager::Instance()->StopEffect(spell.loop);
}

void MagicPlayer::step(Running& spell, NormalMap& map, float dt) {
    const MagicInfo& info = *spell.info;
    const auto& p = info.p;
    const Point at = spell.node->getPosition();
    if (info.type == Walker && p[WalkerAt::Steams] == 1) {
        if ((spell.timer -= dt) > 0) return;
        spell.timer = p[WalkerAt::SteamsEvery];
        map.PlayOnce(int(p[WalkerAt::Steam]), 0, at, LayerAbove)->setRotation(spell.node->getRotation());
    }
    if (info.type == Flyer) {
        const bool moved = MoveFlyer(spell, map, dt);
        const Point now = spell.node->getPosition();
        if (p[FlyerAt::Trail] > 0 && (spell.timer -= dt) <= 0) {
            spell.timer = p[FlyerAt::TrailEvery];
            if (moved)
                map.PlayOnce(int(p[FlyerAt::Trail]), 0, now + Point{p[FlyerAt::TrailX], p[FlyerAt::TrailY]});
        }
        if (!spell.companions.empty() && spell.companions[0])
            spell.companions[0]->setPosition(now + Point{p[FlyerAt::CompanionX], p[FlyerAt::CompanionY]});
    }
    if (info.type == Rain) {
        if (p[RainAt::StaysThere] != 1) MoveFlyer(spell, map, dt);
        if ((spell.timer += dt) >= p[RainAt::Every]) {
            spell.timer = 0;
            CreatType3Node(spell, map);
        }
    }
    if (info.type == Troop) {
        MoveFlyer(spell, map, dt);
        for (const auto& companion : spell.companions) {
            if (!companion) continue;
            // Its drawing order depends on where its picture is, which is beside the node.
            const Sprite* picture = companion->GetTextureBase();
            const Point offset =
                picture ? picture->getPosition() * NodeManager::GetInstance()->scaleBase() : Point();
            companion->setPosition(spell.node->getPosition() + offset);
            map.PlaceNode(companion);
            companion->setPosition(spell.node->getPosition());
        }
    }
}

// Moves the spell, but not off the map. True if it has moved.
bool MagicPlayer::MoveFlyer(Running& spell, NormalMap& map, float dt) {
    const Point from = spell.node->getPosition(), to = from + spell.velocity * dt;
    spell.node->setPosition(std::clamp(to.x, 0.f, spell.bounds.width),
                            std::clamp(to.y, 0.f, spell.bounds.height));
    if (spell.node->getPosition() == from) return false;
    map.PlaceNode(spell.node);
    return true;
}

// --- Rain

void MagicPlayer::CreatType3Node(const Running& spell, NormalMap& map) {
    const MagicInfo& info = *spell.info;
    const auto& p = info.p;
    const Point at = spell.node->getPosition();
    const float height = p[RainAt::Height], fromX = p[RainAt::FromX], toX = p[RainAt::ToX],
                toY = p[RainAt::ToY];
    for (int left = int(p[RainAt::Least] + random01() * p[RainAt::More]); left > 0; --left) {
        const float u = either(), v = either(), w = either(), r = random01();
        const float sky = height == -1 ? spell.bounds.height : at.y + height;
        Point from{at.x, sky}, to{at.x + v * toX, at.y + w * toY};
        switch (int(p[RainAt::Spread])) {
            case 0: from.x += fromX; break;
            case 1: from.x += u * fromX; break;
            case 2: from.x += r * fromX - toX; break;
            case 3: from.x += r * fromX + toX; break;
            case 4: to.x = from.x += u * fromX; break;
            case 5: from = {at.x + v * fromX, to.y + height}; break;
            case 6:
                from = {at.x + fromX + v * toX, at.y + height / 2 + r * height / 2};
                to.y = at.y + (2 * r - 1) * toY;
                break;
            default: break;
        }
        INode* drop = NodeManager::GetInstance()->GetNode(int(p[RainAt::Drop]), int(p[RainAt::DropLevel]));
        if (!drop) return;
        drop->setPosition(from);
        drop->SetMoveEndEvent(bind(this, [this, &info](INode* node) { return OnType3MoveEnd(info, node); }));
        map.AddNode(drop, nullptr, LayerAbove);
        drop->Play(0);
        const float seconds = drop->MoveTo(speed(), to.x, to.y);
        if (p[RainAt::ScaleX] <= 0) continue;
        const float x = drop->getScaleX(), y = drop->getScaleY();
        drop->setScale(x * p[RainAt::ScaleX], y * p[RainAt::ScaleY]);
        drop->run(ScaleTo::create(seconds, x, y));
    }
}

bool MagicPlayer::OnType3MoveEnd(const MagicInfo& info, INode* drop) {
    NormalMap* map = battleMap();
    if (!map) return true;
    const auto& p = info.p;
    if (p[RainAt::SplashList] > 0)
        ActionListController::GetInstance()->PlayFreeAction(int(p[RainAt::SplashList]), drop->getPosition(),
                                                            int(p[RainAt::SplashOrder]));
    if (info.soundMode == SoundOfDrops && info.sound > 0)
        AudioManager::Instance()->PlayEffect(uint16_t(info.sound));
    if (p[RainAt::Splash] == 1) {  // the drop's own animation is played once more
        drop->SetPlayStopEvent(bind(map, [map](INode* over) { return map->RemoveNode(over); }));
        drop->stop();
        drop->Play(0, 0, false);
        return true;
    }
    if (p[RainAt::Splash] > 1)
        map->PlayOnce(int(p[RainAt::Splash]), 0, drop->getPosition(), LayerAbove)
            ->setRotation(drop->getRotation());
    return map->RemoveNode(drop);
}

// --- Steering

bool MagicPlayer::runs(std::initializer_list<Type> types) const {
    return std::any_of(m_running.begin(), m_running.end(), [&](const Spell& spell) {
        return !spell->over && std::find(types.begin(), types.end(), spell->info->type) != types.end();
    });
}

// Turns the sensor for tilting and the drawing of paths on while a spell needs them, else off.
void MagicPlayer::updateSteering() {
    if (NormalMap* map = m_replay ? nullptr : battleMap()) {
        const bool tilts = std::any_of(m_running.begin(), m_running.end(), [](const Spell& spell) {
            const MagicInfo& info = *spell->info;
            return info.type == Flyer || info.type == Troop ||
                   (info.type == Rain && info.p[RainAt::StaysThere] != 1);
        });
        map->setAccelerometerEnabled(tilts);
    }
    const bool draws = !m_replay && runs({Walker});
    if (draws == bool(m_render)) return;
    if (draws) {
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

void MagicPlayer::setPace(const MagicInfo& info, INode* node, float pull) {
    if (info.type != Flyer || info.p[FlyerAt::TiltSetsPace] != 1) return;
    const float fast = info.p[FlyerAt::FastPicture], slow = info.p[FlyerAt::SlowPicture];
    node->needPlayState().delay = pull == 0 ? StandStill : fast + (slow - fast) * (1 - std::min(pull, 1.f));
}

void MagicPlayer::OnAccelerateEvent(float x, float y) {
    for (const Spell& spell : m_running) {
        const auto& p = spell->info->p;
        if (spell->info->type == Rain) spell->velocity = {p[RainAt::SpeedX] * x, p[RainAt::SpeedY] * y};
        if (spell->info->type == Flyer || spell->info->type == Troop)
            spell->velocity = {p[SpeedX] * x, p[SpeedY] * y};
        setPace(*spell->info, spell->node, std::max(std::abs(x), std::abs(y)));
    }
}

void MagicPlayer::MoveMagicNode(INode* node, float seconds, Point to) {
    for (const Spell& spell : m_running) {
        if (spell->node != node) continue;
        const MagicInfo& info = *spell->info;
        if (info.type == Walker) return ActionPlayer::GetInstance()->AddMovePoint(node, to.x, to.y);
        if (info.type == Still || seconds <= 0) return;
        spell->velocity = (to - node->getPosition()) * (1 / seconds);
        const auto pull = [](float velocity, float most) { return most ? std::abs(velocity / most) : 0; };
        setPace(info, node,
                std::max(pull(spell->velocity.x, info.p[SpeedX]), pull(spell->velocity.y, info.p[SpeedY])));
        return;
    }
}

bool MagicPlayer::OnTouchDown(int x, int y) {
    NormalMap* map = battleMap();
    if (m_replay || !map || !m_render || m_render->IsRending()) return false;
    for (const Spell& spell : m_running) {
        if (spell->info->type != Walker || !NormalMap::NodeTouched(spell->node, {float(x), float(y)}))
            continue;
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
    NormalMap* map = battleMap();
    const NodeMoveState* move = m_selected ? m_selected->GetMoveState() : nullptr;
    if (!map || !move) return;
    if (move->path.size() >= LongestWay) return m_render->PauseRender();
    const Point at = map->ScenePointToMapPoint(window);
    ActionPlayer::GetInstance()->AddMovePoint(m_selected, at.x, at.y);
}

void MagicPlayer::OnRenderMoveEnd() {
    if (NormalMap* map = battleMap()) map->SetOffsetStatus(false);
}

// --- The end

bool MagicPlayer::IsPlaying() const {
    constexpr float longest = 180;
    return std::any_of(m_running.begin(), m_running.end(), [](const Spell& spell) {
        return spell->info->duration > 0 && spell->info->duration < longest;
    });
}

void MagicPlayer::Clear() {
    for (const Spell& spell : m_running) {
        spell->over = true;
        if (spell->loop > 0) AudioManager::Instance()->StopEffect(spell->loop);
    }
    m_running.clear();
    updateSteering();
    m_replay = false;
}
