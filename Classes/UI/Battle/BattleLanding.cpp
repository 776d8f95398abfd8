// Brings the units and spells of the strips into the battle, when the player taps the map, or when a recorded
// battle is repeated.
#include <algorithm>

#include "Classes/Battle/BattleNodes.h"
#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/MagicTables.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Object/GameState.h"
#include "Classes/Logic/Object/Soldier.h"
#include "Classes/Logic/Player/LentHeroes.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/BattleScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/act/MagicPlayer.h"
#include "Classes/Net/NetCenter/BattleMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/UI/Battle/BattleFrame.h"
#include "Classes/UI/Battle/BattleLook.h"
#include "engine/base/Random.h"
#include "engine/base/Thumb.h"

using namespace engine;

namespace {

constexpr float ReportEvery = 10;  // seconds of battle
constexpr uint32_t TextNotHere = 34058;

BattleScene* scene() { return SceneManager::GetInstance()->FindScene<BattleScene>(SceneKind::Battle); }

}  // namespace

// --- Taps on the map

bool BattleFrame::Deploy(battle::Point& at) {
    if (!IsShow() || look().beginsAtOnce) return false;
    const int sent = SendSoldier(at.x, at.y);
    return sent == SelectSoldier || sent == SelectHero;
}

int BattleFrame::SendSoldier(float& x, float& y) {
    constexpr int nothing = -1;
    const bool isOver = m_percent == 100 || (GetStatus() != BattlePrepares && GetStatus() != BattleRuns);
    const BattleStrips::Choice chosen = m_strips->choice();
    if (isReplay() || isOver || !chosen.item || !scene() || !scene()->map()) return nothing;
    scene()->RemovePoint();
    const Point at{x, y};
    bool sent = false;
    switch (chosen.kind) {
        case SelectSoldier: sent = sendSoldier(uint16_t(chosen.id), at); break;
        case SelectHero: sent = sendHero(uint32_t(chosen.id), at); break;
        case SelectMagic: sent = sendMagic(uint16_t(chosen.id), at); break;
        case SelectBossMagic: sent = sendBossMagic(uint16_t(chosen.id)); break;
    }
    return sent ? chosen.kind : nothing;
}

// Begins the fight, if the player is still looking around. The server has to know of the fight before units
// and spells are used in it.
void BattleFrame::beginFight() {
    if (GetStatus() == BattlePrepares) SetStatus(BattleRuns);
}

bool BattleFrame::checkLanding(Point& at) {
    constexpr bool clamp = true;
    if (scene()->GetCellValueByPosion(at, clamp) == DefenseInfo::Free) {
        scene()->HideDefenseView();
        return true;
    }
    scene()->ShowDefenseView();
    say(TextNotHere);
    return false;
}

bool BattleFrame::sendSoldier(uint16_t kind, Point at) {
    int& left = m_soldiersLeft[kind];
    if (left < 1 || !checkLanding(at)) return false;
    beginFight();
    if (!land(kind, at)) return false;
    --left;
    ++m_deployed[kind];
    m_strips->showCount(left);
    if (left > 0) return true;
    m_strips->spend();
    m_strips->_autoSelectNext();
    // Players who tap once for each soldier don't count them. The taps after the last soldier mustn't send
    // the next unit, above all not a hero, who can be sent only once.
    scene()->ignoreTaps(m_strips->choice().kind == SelectHero ? ReactionTime : DoubleTap);
    return true;
}

bool BattleFrame::land(uint16_t kind, Point at) {
    Soldier* soldier = BattleNodes::soldier(kind);
    INode* node = soldier
                      ? BattleNodes::add(*soldier, GetMainPlayer()->GetBattleSoldierLevel(kind), {at.x, at.y})
                      : nullptr;
    return node && SceneBattleInterface::Instance()->AddAttackerSoldier(node, soldier);
}

const Hero* BattleFrame::waitingHero(uint32_t id) const {
    const bool waits = std::ranges::find(m_heroesLeft, id) != m_heroesLeft.end();
    return waits ? LentHeroes::findFighter(id) : nullptr;
}

bool BattleFrame::sendHero(uint32_t id, Point at) {
    if (!BattleStrips::checkSendHero(id)) return false;
    const Hero* hero = waitingHero(id);
    if (!hero || !checkLanding(at)) return false;
    beginFight();
    if (!land(*hero, at)) return false;
    m_strips->spend();
    m_strips->_autoSelectNext();
    return true;
}

bool BattleFrame::land(const Hero& hero, Point at) {
    Player* player = GetMainPlayer();
    const auto id = uint32_t(hero.GetID());
    Hero* fighter = fighterOf(hero);
    constexpr int directions = 8;
    const int facing = randomInt() % directions;
    INode* node = BattleNodes::add(*fighter, {at.x, at.y}, facing);
    SceneBattleInterface::Instance()->ReSetTeamId(player->GetUserId());
    if (!node || !SceneBattleInterface::Instance()->AddAttackerHero(node, fighter)) {
        for (Hero* figure : {fighter, fighter->companion})
            if (figure) scene()->map()->RemoveNodeByData(figure);
        return false;
    }
    // In practice battles on the Fog Road, the server doesn't count the heroes.
    const bool practises = gameState() == StateDungeon && defender().GetUserId() == 0;
    if (!practises) player->BattleLayHero(id);
    std::erase(m_heroesLeft, id);
    return true;
}

bool BattleFrame::sendMagic(uint16_t spell, Point at) {
    if (!m_magicLeft.contains(spell)) return false;
    if (!scene()->isOnField(at)) {
        say(TextNotHere);
        return false;
    }
    beginFight();
    GetMainPlayer()->UsingMagic(spell);
    castMagic(spell, at);
    return true;
}

bool BattleFrame::sendBossMagic(uint16_t spell) {
    const auto left = m_magicLeft.find(spell);
    if (left == m_magicLeft.end()) return false;
    beginFight();
    if (const BattleSpells* given = BattleHub::get().givenSpells(); given && given->used) given->used(spell);
    _playBossMagic(spell, left->second);
    castMagic(spell, {});
    return true;
}

void BattleFrame::castMagic(uint16_t spell, Point at) {
    const int level = m_magicLeft.extract(spell).mapped();
    m_strips->spend();
    // The other spells of the group have to wait from now on. How long is shown once this spell begins to
    // work.
    if (const T_MagicInfo* row = magicTables().GetMagicInfo(spell)) m_strips->coolDown(*row);
    MagicPlayer::GetInstance()->AddMagic(spell, level, at);
    if (!m_magicLeft.empty()) return;
    show("CanvasMagic", false);
    m_strips->_autoSelectNext();
}

// --- Repeating a recorded battle

void BattleFrame::SendSoldierByFps(uint8_t kind, uint16_t id, battle::Point at) {
    if (!IsShow() || isReplay()) return;
    scene()->HideDefenseView();
    beginFight();
    if (kind == ClientOperation::SoldierDeployed) land(id, {at.x, at.y});
    if (kind == ClientOperation::HeroDeployed)
        if (const Hero* hero = waitingHero(id)) land(*hero, {at.x, at.y});
    if (kind == ClientOperation::SpellCast) castAgain(id, {at.x, at.y});
}

// Casts a recorded spell. The guild's buffs were recorded, too, but are skipped: they work from the start of
// this battle.
void BattleFrame::castAgain(uint16_t skill, Point at) {
    const auto found = std::ranges::find_if(m_magicLeft, [=](const auto& entry) {
        const auto [spell, level] = entry;
        const T_MagicLvlInfo* row = magicTables().GetMagicLvlInfo(uint8_t(spell), uint8_t(level));
        return row && row->SkillID == skill;
    });
    if (found == m_magicLeft.end() || !m_strips->chooseSpell(found->first)) return;
    const uint16_t spell = found->first;
    if (m_strips->choice().kind == SelectMagic)
        sendMagic(spell, at);
    else
        sendBossMagic(spell);
}

// --- Reports to the server

void BattleFrame::CheckBattle(bool force) {
    if (!force && m_time - m_lastReport < ReportEvery) return;
    m_lastReport = m_time;
    if (GetStatus() == BattlePrepares || StepManager::Instance()->IsRunning()) return;
    RequesBattleLaySoldier(std::exchange(m_deployed, {}));
}
