// Heroes at their posts: on porches, where their pets are with them, and in carved posts. Also the recovery
// of dead heroes.
#include <algorithm>

#include "Classes/Data/Buildings.h"
#include "Classes/Data/Heroes.h"
#include "Classes/Data/SharedRules.h"
#include "Classes/Logic/Heroes/FBHeroLvlStatistics.h"
#include "Classes/Logic/Heroes/HeroNews.h"
#include "Classes/Logic/Heroes/Heroes.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Pets/Player_Pet.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/NodeTips.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/Interlude.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "engine/base/Random.h"

using engine::Point;

namespace {

constexpr int NoHero = -1;     // what a post stores, and what a request sends, if it has no hero
constexpr int Directions = 8;  // in which a figure can look

NormalMap* mapOf(IScene* scene) { return scene ? scene->GetMapLayer() : nullptr; }

// Adds the figure of a hero or pet to the map. Returns null if he has no figure.
INode* addFigure(NormalMap& map, Hero* hero, Point at) {
    auto* player = ActionPlayer::GetInstance();
    const bool glows = !hero->pet;
    INode* figure = player->GetHeroNode(hero, glows);
    if (!figure) return nullptr;
    const T_HeroInfo& row = *hero->GetHeroInfo();
    player->RegisterRole(figure);
    player->PlayAction(figure, ActionStand, engine::randomInt() % Directions);
    figure->setPosition(at);
    map.AddNode(figure, hero, row.Move_Type, float(row.Move_Speed));
    return figure;
}

// Shows the bar of a hero who was already recovering when his figure is added.
void showRecovery(Hero* hero) {
    const float usual = reviveSeconds(int(hero->GetLvl()));
    SceneManager::GetInstance()->GetSelfScene()->CreateHpProgress(
        hero->GetNode(), std::max(usual, hero->reviveTime), std::max(usual - hero->reviveTime, 0.f));
}

void endRecovery(Hero* hero) {
    if (hero->reviveTime == 0) return;
    hero->reviveTime = 0;
    PlatformImpl::getInstance()->DeleteNotification(HeroRecovers, hero->GetID());
    if (!hero->GetNode()) return;
    SceneManager::GetInstance()->GetSelfScene()->RemoveHpProgress(hero->GetNode());
    City::refreshBar();
}

}  // namespace

void PlayerBase::_bindHeroBase(Building* building, Hero* hero) {
    if (!building->bindsHero()) return;
    NormalMap* map = mapOf(baseScene());
    if (!map) return;
    const bool onPorch = building->isA(HouseKind::HeroPorch);
    const auto postOf = [=](Hero& one) -> int32_t& { return onPorch ? one.site : one.totem; };
    if (Hero* before = heroOn(*building)) {
        postOf(*before) = 0;
        if (onPorch) {
            _removeHeroPetNode(before);
            map->RemoveNodeByData(before);
        }
    }
    building->SetStored(float(hero ? hero->GetID() : NoHero));
    if (!hero) return;
    postOf(*hero) = building->GetID();
    INode* porch = building->GetNode();
    if (!onPorch || !porch) return;  // heroes in carved posts have no figure on the map
    if (!addFigure(*map, hero, ActionPlayer::GetNodeCenteerPosition(porch, *map))) return;
    _addHeroPetNode(hero);
    if (hero->reviveTime > 0 && m_kind == OwnerKind::Main) showRecovery(hero);
}

void PlayerBase::_addHeroPetNode(Hero* hero) {
    // The layout editor and the guild's domain show no pets.
    if (m_kind == OwnerKind::Edit || m_kind == OwnerKind::Guild) return;
    const Building* porch = GetBuilding(hero->site);
    const INode* place = porch && porch->isA(HouseKind::HeroPorch) ? porch->GetNode() : nullptr;
    NormalMap* map = mapOf(baseScene());
    if (hero->companion && place && map)
        addFigure(*map, hero->companion, map->GetRandomPositionByNode(place));
}

void PlayerBase::_removeHeroPetNode(Hero* hero) {
    NormalMap* map = mapOf(baseScene());
    if (hero->companion && map) map->RemoveNodeByData(hero->companion);
}

// --- The player's own heroes

void Player::ShowStationedHeroes() {
    for (auto [id, building] : GetBuildingList()) {
        Hero* hero = heroOn(*building);
        if (hero && !hero->GetNode()) _bindHeroBase(building, hero);
    }
}

void Player::SetHeroBase(const Building& site, const Hero* hero) {
    if (hero && hero->site) return;
    auto m = request<MSG_REQUEST_SETHEROBASE>();
    m.building = site.GetID();
    m.hero = hero ? hero->GetID() : NoHero;
    send(m);
}

void Player::SetHeroTotemBase(const Building& totem, const Hero* hero, uint8_t slot) {
    if (hero && hero->totem) return;
    auto m = request<MSG_REQUEST_SETHEROTOTEMBASE>();
    m.building = totem.GetID();
    m.hero = hero ? hero->GetID() : NoHero;
    m.slot = slot;
    send(m);
}

// Starts the recovery of a dead hero. A higher level of the altar shortens it, and so do some pets.
void Player::_doDeadHero(uint32_t id) {
    Hero* hero = GetHeroById(id);
    const T_BuildLvlInfo* altar = GetHeroAltar() ? GetHeroAltar()->GetBuildLvlInfo() : nullptr;
    if (!hero || !altar) return;
    hero->reviveTime = reviveSeconds(int(hero->GetLvl()), altar->Resurrection);
    hero->reviveTime *= Player_Pet::Instance()->factor(PetsRecovery);
    INode* figure = hero->GetNode();
    if (!figure) return;
    SelfScene* home = SceneManager::GetInstance()->GetSelfScene();
    home->RemoveHpProgress(figure);
    home->CreateHpProgress(figure, hero->reviveTime, 0);
    const Building* porch = GetBuilding(hero->site);
    if (!porch || !porch->GetNode()) return;
    const Point at = ActionPlayer::GetInstance()->GetNodeCenteerPosition(porch->GetNode());
    home->SetNodePosiont(figure, at.x, at.y, Facing::Down);  // draws him in front of the porch's roof
}

void Player::DeadBattleRecordLostHero(const std::vector<uint32_t>& fallen) {
    for (uint32_t id : fallen) {
        lostHeroes.push_back(id);
        _doDeadHero(id);
    }
}

void Player::_heroUpdate(float seconds) {
    SelfScene* home = SceneManager::GetInstance()->GetSelfScene();
    for (auto [id, hero] : GetHeroList()) {
        if (hero->reviveTime <= 0) continue;
        if (seconds >= hero->reviveTime) {
            endRecovery(hero);
            continue;
        }
        hero->reviveTime -= seconds;
        const int whole = NodeTips::wholeOf(hero->GetNode(), Tip::Health);
        home->ModifyHpProgress(hero->GetNode(), float(whole) - hero->reviveTime);
    }
    heroLevelStatistics->Update();
}

void InstallHeroSites() {
    const auto posted = [](const MSG_RESP_SETHEROBASE& m) {
        Player* player = GetMainPlayer();
        Building* building = player->GetBuilding(m.building);
        if (!building) return;
        player->_bindHeroBase(building, player->GetHeroById(uint32_t(m.hero)));
        SceneManager::GetInstance()->GetSelfScene()->UpdateHeroSiteSpace(building);
        HeroNews::stationed(building);
    };
    Messages::on<MSG_RESP_SETHEROBASE>(1505, posted);  // on a porch
    Messages::on<MSG_RESP_SETHEROBASE>(1551, posted);  // in a carved post
    Messages::on<MSG_RESP_RELIVEHERO>([](auto& message) {
        if (Hero* hero = GetMainPlayer()->GetHeroById(message.hero)) endRecovery(hero);
    });
    Messages::on<MSG_RESP_HERO_AUTORELIVE>([](auto& m) {
        if (m.result == m.Over) Interlude::hide();
        if (m.result != m.Revived) return;
        for (uint16_t id : Message::entries(m.heroes, m.count))
            if (Hero* hero = GetMainPlayer()->GetHeroById(id)) endRecovery(hero);
        GetMainPlayer()->CheckBattle();
    });
}
