// Shows the heroes who live in Carved Posts, and come out to cast their skills.
#include <algorithm>

#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/Skills.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Object/GameState.h"
#include "Classes/Logic/Player/PlayerBase.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "engine/actions/Actions.h"

using namespace engine;

namespace {

// Nodes that glow around the hero when he appears, while he stays, and when he leaves.
enum Glow { Comes = 20401, Stays = 1700, Goes = 20402 };

// Returns the id of the hero's row in the hero table. Outside of replays, `GetStored` is his id among the
// owner's heroes.
int heroOf(const Building& post) {
    const int bound = int(post.GetStored());
    if (gameState() == StateRaidReplay) return bound;
    const PlayerBase* owner = battlePlayer();
    const Hero* hero = owner ? owner->GetHeroById(uint32_t(bound)) : nullptr;
    return hero ? hero->GetBaseID() : 0;
}

}  // namespace

bool ActionPlayer::IsHeroTrap(const INode* node) { return node->GetNodeId() == Houses::CarvedPost; }

// Returns the hero who casts a Carved Post's skill; null if he can't be shown. He stays outside while the
// skill lasts.
INode* ActionPlayer::ShowHeroTrap(INode* trap, const T_SkillInfo& skill) {
    constexpr float shortest = 1.8f;
    const float seconds = std::max(shortest, float(skill.MagicLastTime) / 1000);
    if (TrapHero* hero = m_trapHeroes.find(trap)) {
        hero->left = std::max(hero->left, seconds);
        return hero->node;
    }
    NormalMap* map = SceneManager::GetInstance()->GetCurMap();
    const Building* post = Building::of(trap);
    INode* node = map && post ? GetHeroNodeByHeroBaseId(heroOf(*post)) : nullptr;
    if (!node) return nullptr;
    const auto addToMap = [&](INode* shown) {
        shown->setPosition(trap->getPosition());
        map->AddNode(shown);
        return shown;
    };
    TrapHero& hero = m_trapHeroes[trap];
    hero.node = addToMap(node);
    hero.left = seconds;
    map->RemoveNodeShadow(node);
    PlayStatus(node, ActionStand, 0);
    for (int glow : {Comes, Stays}) {
        hero.glow.emplace_back(addToMap(NodeManager::GetInstance()->GetNode(glow)));
        hero.glow.back()->Play(0);
    }
    return node;
}

void ActionPlayer::stepTraps(float dt) {
    for (const auto& trap : m_trapHeroes.nodes()) {
        TrapHero& hero = *m_trapHeroes.find(trap);
        hero.left -= dt;
        if (hero.left <= 0) OnHideHeroTrap(m_trapHeroes.take(trap));
    }
}

// Hides the hero: he shrinks into a cloud.
void ActionPlayer::OnHideHeroTrap(TrapHero hero) {
    constexpr float before = 0.1f, shrinks = 0.2f, after = 0.5f;  // seconds
    m_buffs.removeAll(hero.node);
    NormalMap* map = SceneManager::GetInstance()->GetCurMap();
    if (!map) return;
    for (const auto& glow : hero.glow) map->RemoveNode(glow);
    map->PlayOnce(Goes, 0, hero.node->getPosition());
    INode* node = hero.node;
    auto* remove = Call::create(bind(node, [node] {
        if (NormalMap* current = SceneManager::GetInstance()->GetCurMap()) current->RemoveNode(node);
    }));
    node->GetTextureBase()->run(
        Sequence::create({Delay::create(before), ScaleTo::create(shrinks, 0), Delay::create(after), remove}));
}
