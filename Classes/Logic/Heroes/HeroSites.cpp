// Heroes at their posts: on porches, where their pets are with them, and in carved posts. Also the recovery of
// dead heroes.
#include "Classes/Data/Buildings.h"
#include "Classes/Data/Heroes.h"
#include "Classes/Data/SharedRules.h"
#include "Classes/Logic/Heroes/FBHeroLvlStatistics.h"
#include "Classes/Logic/Heroes/HeroNews.h"
#include "Classes/Logic/Heroes/Heroes.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Pets/Player_Pet.h"
#include "Classes/Logic/Player/Owners.h"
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
constexpr int NoHero = -1;
constexpr int Directions = 8;  // in which a figure can look

INode* addFigure(NormalMap& map, Hero* hero, Point at) {
    auto* player = ActionPlayer::GetInstance();
    INode* figure = player->GetHeroNode(hero, !hero->pet);
    if (!figure) return nullptr;
    const T_HeroInfo& row = *hero->GetHeroInfo();
    player->RegisterRole(figure);
    player->PlayAction(figure, ActionStand, engine::randomInt() % Directions);
    figure->setPosition(at);
    map.AddNode(figure, hero, row.Move_Type, float(row.Move_Speed));
    return figure;
}

void showRecovery(Hero* hero) {
    const float whole = reviveSeconds(int(hero->GetLvl()));
    SceneManager::GetInstance()->GetSelfScene()->CreateHpProgress(
        hero->GetNode(), std::max(whole, hero->reviveTime), std::max(whole - hero->reviveTime, 0.f));
}

void recovered(Hero* hero) {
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
    IScene* scene = baseScene();
    NormalMap* map = scene ? scene->GetMapLayer() : nullptr;
    if (!map) return;
    const bool site = building->isA(HouseKind::HeroPorch);
    if (Hero* before = GetHeroById(uint32_t(int32_t(building->GetStored())))) {
        (site ? before->site : before->totem) = 0;
        if (site) _removeHeroPetNode(before);
        if (site) map->RemoveNodeByData(before);
    }
    building->SetStored(float(hero ? hero->GetID() : NoHero));
    if (!hero) return;
    (site ? hero->site : hero->totem) = building->GetID();
    INode* porch = building->GetNode();
    if (!site || !porch) return;
    if (!addFigure(*map, hero, ActionPlayer::GetNodeCenteerPosition(porch, *map))) return;
    _addHeroPetNode(hero);
    if (hero->reviveTime > 0 && m_kind == OwnerKind::Main) showRecovery(hero);
}

void PlayerBase::_addHeroPetNode(Hero* hero) {
    const Building* porch = GetBuilding(hero->site);
    IScene* scene = baseScene();
    const bool shown = m_kind == OwnerKind::Main || m_kind == OwnerKind::Chosen ||
                       m_kind == OwnerKind::Dungeon || m_kind == OwnerKind::WorldBoss ||
                       m_kind == OwnerKind::Plan;
    if (!hero->companion || !porch || !porch->isA(HouseKind::HeroPorch) || !shown || !scene ||
        !scene->GetMapLayer())
        return;
    NormalMap& map = *scene->GetMapLayer();
    if (porch->GetNode()) addFigure(map, hero->companion, map.GetRandomPositionByNode(porch->GetNode()));
}

void PlayerBase::_removeHeroPetNode(Hero* hero) {
    IScene* scene = baseScene();
    if (hero->companion && scene && scene->GetMapLayer())
        scene->GetMapLayer()->RemoveNodeByData(hero->companion);
}

// --- The player's own heroes

void Player::ShowStationedHeroes() {
    for (auto [id, building] : GetBuildingList()) {
        Hero* hero = building->bindsHero() ? GetHeroById(uint32_t(int32_t(building->GetStored()))) : nullptr;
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
    hero->reviveTime *= float(100 - std::min(Player_Pet::Instance()->percent(PetsRecovery), 100)) / 100;
    INode* figure = hero->GetNode();
    if (!figure) return;
    SelfScene* home = SceneManager::GetInstance()->GetSelfScene();
    home->RemoveHpProgress(figure);
    home->CreateHpProgress(figure, hero->reviveTime, 0);
    const Building* porch = GetBuilding(hero->site);
    if (!porch || !porch->GetNode()) return;
    const Point at = ActionPlayer::GetInstance()->GetNodeCenteerPosition(porch->GetNode());
    home->SetNodePosiont(figure, at.x, at.y, 0);  // draws him in front of the porch's roof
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
        if (std::abs(seconds) >= hero->reviveTime) {
            recovered(hero);
            continue;
        }
        hero->reviveTime -= seconds;
        const int whole = NodeTips::wholeOf(hero->GetNode(), Tip::Health);
        home->ModifyHpProgress(hero->GetNode(), float(whole) - hero->reviveTime);
    }
    heroLevelStatistics->Update();
}

void InstallHeroSites() {
    const auto bound = [](const MSG_RESP_SETHEROBASE& m) {
        Player* player = GetMainPlayer();
        Building* building = player->GetBuilding(m.building);
        if (!building) return;
        player->_bindHeroBase(building, player->GetHeroById(uint32_t(m.hero)));
        SceneManager::GetInstance()->GetSelfScene()->UpdateHeroSiteSpace(building);
        HeroNews::stationed(building);
    };
    Messages::on<MSG_RESP_SETHEROBASE>(1505, bound);
    Messages::on<MSG_RESP_SETHEROBASE>(1551, bound);
    Messages::on<MSG_RESP_RELIVEHERO>([](auto& message) {
        if (Hero* hero = GetMainPlayer()->GetHeroById(message.hero)) recovered(hero);
    });
    Messages::on<MSG_RESP_HERO_AUTORELIVE>([](auto& m) {
        if (m.result == m.Over) Interlude::hide();
        if (m.result != m.Revived) return;
        for (uint16_t id : Message::entries(m.heroes, m.count))
            if (Hero* hero = GetMainPlayer()->GetHeroById(id)) recovered(hero);
        GetMainPlayer()->CheckBattle();
    });
}
