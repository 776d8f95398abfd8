#include "Classes/Battle/BattleGround.h"

#include "Classes/Data/GameStates.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Object/GameState.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Logic/scene/node/NodeInfo.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/device/AudioManager.h"
#include "engine/actions/Actions.h"
#include "engine/base/Random.h"
#include "engine/render/Sprite.h"

using namespace engine;

namespace {

NormalMap* map() { return SceneManager::GetInstance()->GetCurMap(); }

void light(Color3 color, float seconds = 0) {
    if (map()) map()->SetGroundLight(color, seconds);
}

void tint(INode* node, Color3 color) {
    if (const auto* parts = node->GetNodeList()) {
        for (INode* part : *parts) tint(part, color);
    } else if (Sprite* picture = node->GetTextureBase()) {
        picture->setColor(color);
    }
}

// Lays a picture on the ground, below everything else.
void lay(NormalMap& ground, int id, Point at, float size) {
    constexpr int underAll = -101;
    INode* node = NodeManager::GetInstance()->GetNode(id);
    node->setPosition(at);
    node->setScale(size * node->getScale());
    node->drawOrder = underAll;
    ground.AddNode(node, nullptr, LayerAsIs);
    node->Play(0);
}

// Darkens all buildings but the Great Lamp, and lays light on the grass around the larger ones.
void darken(NormalMap& ground) {
    constexpr int shine = 21027;
    constexpr Color3 dusk{196, 196, 238};
    constexpr float ofLamp = 3.2f, ofHouse = 0.42f;
    std::vector<const INode*> houses;
    ground.ForeachNode([&](INode* node) {
        const Building* house = Building::of(node);
        if (!house) return;
        if (!house->isA(HouseKind::GreatLamp)) tint(node, dusk);
        if (node->GetNodeInfo() && node->GetNodeInfo()->base.baseWidth > 2) houses.push_back(node);
    });
    for (const INode* house : houses) {
        const bool lamp = Building::of(house)->isA(HouseKind::GreatLamp);
        lay(ground, shine, house->getPosition(),
            lamp ? ofLamp : ofHouse * std::sqrt(float(house->GetNodeInfo()->base.baseWidth)));
    }
}

// Lays night over the fog around the map, which is white and would be the brightest of all.
void darkenFog(NormalMap& ground) {
    constexpr int fogAtNight = 21029;
    constexpr float drawnFor = 9216;
    lay(ground, fogAtNight, {float(ground.GetMapWidth()) / 2, float(ground.GetMapHeight()) / 2},
        float(ground.GetMapWidth()) / drawnFor);
}

// Spreads fireflies over the map: the grass around the town would be empty at night.
void addFireflies(NormalMap& ground) {
    constexpr int fireflies = 21028, columns = 9, rows = 9;
    const float width = float(ground.GetMapWidth()) / columns, height = float(ground.GetMapHeight()) / rows;
    for (int column = 0; column < columns; ++column)
        for (int row = 0; row < rows; ++row) {
            INode* node = NodeManager::GetInstance()->GetNode(fireflies);
            const float x = width * (float(column) + random01()), y = height * (float(row) + random01());
            node->setPosition(x, y);
            node->Play(0);
            ground.AddNode(node);
        }
}

constexpr int Rays = 24006, Stars = 24001;

// Shows rays of light behind the cheering units.
void showRays(NormalMap& ground) {
    constexpr float behind = 130, size = 1.35f;
    Point sum;
    int count = 0;
    ground.ForeachNode([&](const INode* node) {
        if (node->hidden || ActionPlayer::GetActionType(node) != ActionCheer) return;
        sum = sum + node->drawnAt();
        ++count;
    });
    if (!count) return;
    INode* great = ground.PlayOnce(Rays, 0, sum * (1 / float(count)) + Point{0, behind});
    great->setScale(size * great->getScale());
}

// Shows bursts of stars at random places of the screen, one after the other.
void showStars(NormalMap& ground) {
    constexpr int bursts = 12;
    constexpr float pause = 0.15f;
    const auto burst = [&ground, view = ground.GetViewRect()](Node*) {
        const auto somewhere = [](float length) { return length * (0.15f + 0.7f * random01()); };
        ground.PlayOnce(
            Stars, 0, view.origin + Point{somewhere(view.size.width), somewhere(view.size.height)}, LayerTop);
    };
    for (int i = 0; i < bursts; ++i)
        ground.run(Sequence::create({Delay::create(pause * float(i)), Call::create(bind(&ground, burst))}));
}

}  // namespace

void BattleGround::showEvening() { light({255, 206, 178}); }
void BattleGround::showNight() {
    light({138, 156, 236});
    if (!map() || g_bLowConfig) return;
    darken(*map());
    darkenFog(*map());
    addFireflies(*map());
}

void BattleGround::preloadCelebration() {
    if (g_bLowConfig) return;
    for (const int light : {Rays, Stars}) NodeManager::GetInstance()->preload(light);
}

void BattleGround::celebrate(bool won, bool wasAttacked) {
    constexpr uint16_t wonMusic = 801, lostMusic = 802;
    constexpr bool repeats = false;
    AudioManager::Instance()->PlayBackground(won ? wonMusic : lostMusic, repeats);
    NormalMap* ground = map();
    // Reports are also opened at home, where nobody fights.
    if (!ground || gameState(gameState()).battle == BattleKind::None) return;
    // In a replay, the attackers have the colours of the player's side.
    ActionPlayer::GetInstance()->Cheer(won != wasAttacked);
    constexpr float dusk = 0.8f;  // seconds
    if (!won) return light({150, 150, 196}, dusk);
    if (g_bLowConfig) return;
    showRays(*ground);
    showStars(*ground);
}
