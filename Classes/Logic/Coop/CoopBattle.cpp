#include "Classes/Logic/Coop/CoopBattle.h"

#include <algorithm>

#include "Classes/Battle/BattleNodes.h"
#include "Classes/Logic/Dungeons/DungePlayer.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/GameStateMgr.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/BattleScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/act/MagicPlayer.h"
#include "Classes/Logic/scene/life/GameAIManager.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/Interlude.h"
#include "Classes/Platform/base/NetHooks.h"
#include "Classes/Platform/base/Screens.h"
#include "engine/base/Random.h"

using battle::Point;

namespace {

SceneBattleProcessor& kernel() { return *SceneBattleProcessor::Instance(); }
BattleScene* scene() { return SceneManager::GetInstance()->FindScene<BattleScene>(SceneKind::Battle); }

}  // namespace

// Shows the battle's units on this device.
class CoopBattle::Units final : public CoopUnits {
public:
    Hero* make(const HeroSpec& spec) override { return spec.makeForBattle(); }
    GameObject* build(const EctypeBuilding& entry) override {
        return DungePlayer::Instance()->showHouse(entry);
    }
    void strengthen(const MSG_RESP_ECTYPEBUILDINGPLUS& bonuses) override {
        DungePlayer::Instance()->showBonuses(bonuses);
    }
    void defends(Hero& hero, uint16_t building) override {
        DungePlayer::Instance()->showGuard(hero, building);
    }
    void lands(Hero& hero, Point at) override { BattleNodes::add(hero, at, engine::randomInt() % 8); }
    void casts(int spell, int level, Point at) override {
        MagicPlayer::GetInstance()->AddMagicForReplay(spell, level, {at.x, at.y});
    }
};

CoopBattle* CoopBattle::Instance() {
    static auto* battle = new CoopBattle;
    return battle;
}

CoopBattle::CoopBattle()
    : m_units(new Units), m_field(new CoopField(kernel(), *SceneBattleInterface::Instance(), *m_units)) {}
CoopBattle::~CoopBattle() = default;

void CoopBattle::begin() {
    DungePlayer::Instance()->ResetAll();
    for (Hero* hero : std::exchange(m_own, {})) GameObjectManager::Instance()->DestoryObject(hero);
    m_teams = {};
    m_spells.clear();
    m_teammateHeroes.clear();
    m_states.clear();
    m_places.clear();
    m_towers.clear();
    m_bases.clear();
    m_defenders.clear();
    m_info = {};
    m_released = 0;
    m_first = m_created = m_serverEnded = m_roundEnded = m_localEnded = m_shown = false;
    m_result = Result::Open;
    m_rewards.clear();
    m_field->forget();
    screen->ShowMultiPveFriendLeaveClew(false);
    g_BattleType = BattleTeamDungeon;
    GetMainPlayer()->CheckBattle();
}

// --- Heroes and spells of both players

int64_t CoopBattle::partner() const {
    for (const RoomPlayerHero& hero : m_teams.heroes)
        if (const int64_t owner = hero.owner; owner && owner != me()) return owner;
    return 0;
}

int CoopBattle::spellOf(int64_t user) const {
    const auto spell = m_spells.find(int32_t(user));
    return spell == m_spells.end() ? 0 : spell->second;
}

void CoopBattle::Server_MultiBattle_RespPlayerMagic(const MSG_RESP_MPVE_PLAYER_MAGIC& m) {
    m_spells.clear();
    for (int i : {0, 1}) m_spells[m.users[i]] = m.spells[i];
}

void CoopBattle::Server_MultiBattle_RespBattleHero(const MSG_RESP_MPVE_HERO& m) {
    m_teams.heroes.insert(m_teams.heroes.end(), std::begin(m.heroes), std::end(m.heroes));
    showTeams();
}

void CoopBattle::showTeams() {
    Team mine, theirs;
    for (const RoomPlayerHero& entry : m_teams.heroes)
        if (const Hero* hero = m_teams.specOf(entry).make())
            (entry.owner == me() ? mine : theirs).push_back(hero);
    teamsKnown(mine, theirs);
    for (const auto* side : {&mine, &theirs})
        for (const Hero* hero : *side) GameObjectManager::Instance()->DestoryObject(const_cast<Hero*>(hero));
}

void CoopBattle::Server_MultiBattle_RespBattleSoularms(const MSG_RESP_MPVE_SOULARMS& message) {
    m_teams.add(message);
}

void CoopBattle::Server_MultiBattle_RespBattlePet(const MSG_RESP_MPVE_PET& message) { m_teams.add(message); }

void CoopBattle::Server_MultiBattle_RespBattleHeroAddAttr(const MSG_RESP_MPVE_HEROADDATTR& message) {
    m_teams.add(message);
}

void CoopBattle::Server_MultiBattle_RespBattleHeroState(const MSG_RESP_MPVE_HERO_STATE& m) {
    m_states.clear();
    for (size_t i = 0; i < std::min<size_t>(m.count, std::size(m.heroes)); ++i)
        m_states[m.heroes[i]] = m.states[i];
}

// --- A round

void CoopBattle::Server_MultiBattle_RespBattleInfo(const MSG_RESP_MPVE_INFO& message) { m_info = message; }

template <class Wave, class Entry>
void CoopBattle::addWave(std::vector<std::vector<Entry>>& waves, const Wave& m) {
    const auto entries = Message::entries(m.entries, m.count);
    waves.emplace_back(entries.begin(), entries.end());
}
void CoopBattle::Server_MultiBattle_RespDungeonTowers(const MSG_RESP_MPVE_DUNGEON_TOWERS& m) {
    addWave(m_towers, m);
}
void CoopBattle::Server_MultiBattle_RespDungeonBases(const MSG_RESP_MPVE_DUNGEON_BASES& m) {
    addWave(m_bases, m);
}
void CoopBattle::Server_MultiBattle_RespDungeonHeros(const MSG_RESP_MPVE_DUNGEON_HEROS& m) {
    addWave(m_defenders, m);
}

void CoopBattle::Server_MultiBattle_RespBattleInfoEnd() {
    constexpr float Seconds = 3;
    if (m_serverEnded) return;  // the player has left: the round is only for others
    if (GameLogic::Instance()->GetState() != StateCoopRoom) {
        m_first = true;
        startsIn(Seconds);
    }
    m_created = false;
}

void CoopBattle::RequestMultiPveStart() {
    SceneBattleInterface::Instance()->SetBattleMode(
        {.head = {}, .target = MSG_RESP_BATTLE_OPERATION::OfBase});
    MultiPve_RequestBattleStart();
}

void CoopBattle::SetMultiBattleCurServerFps(const MSG_RESP_MPVE_STEP_NEXT& message) {
    m_released = message.frame;
    if (!m_serverEnded && !std::exchange(m_created, true)) createRound();
}

void CoopBattle::createRound() {
    DungePlayer* town = DungePlayer::Instance();
    GameAIManager* life = GameAIManager::Instance();
    if (m_first) {
        SceneManager::GetInstance()->GetScene(SceneKind::Battle, m_info.map);
    } else {
        life->endBattle();
        kernel().EndBattle();
        if (scene()) {
            scene()->ResetAll();
            scene()->GetMapLayer()->ShowMapNode();
        }
    }
    town->clearTown();
    m_field->begin(m_info, m_first);
    std::erase_if(m_places, [](const BattleOperationPlace& place) { return place.frame != 0; });
    // Heroes without a state haven't been sent yet, and stay available.
    for (auto [hero, state] : m_states)
        if (state == MSG_RESP_MPVE_HERO_STATE::Settled || state == MSG_RESP_MPVE_HERO_STATE::Dead)
            screen->settle(hero, state == MSG_RESP_MPVE_HERO_STATE::Dead);

    // The first messages about towers, buildings and heroes belong together, then the second ones, and so on.
    for (size_t i = 0; i < m_towers.size(); ++i)
        m_field->add(m_info, {m_towers[i], i < m_bases.size() ? m_bases[i] : std::vector<PveTeamHeroBase>(),
                              i < m_defenders.size() ? m_defenders[i] : std::vector<PveTeamHero>()});
    if (m_first) enter();
    m_field->guard(m_teams);
    if (m_first)
        life->setCurrHome(town);
    else
        life->startBattle();
    m_first = false;
    if (scene()) scene()->ShowDefenseView();
    m_roundEnded = m_localEnded = false;
    screen->beginRound();
}

void CoopBattle::enter() {
    for (const RoomPlayerHero& entry : m_teams.heroes) {
        if (entry.owner != me()) {
            if (entry.owner) m_teammateHeroes.push_back(entry.id);
        } else if (Hero* hero = m_teams.specOf(entry).make()) {
            m_own.push_back(hero);
        }
    }
    Interlude::hide();
    GameStateMgr::Instance()->PushGameState(StateCoopRoom);
}

void CoopBattle::Server_MultiBattle_RespBattlePlaceObject(const MSG_RESP_MPVE_PLACE_OBJECT& m) {
    const auto places = Message::entries(m.places, m.count);
    m_places.insert(m_places.end(), places.begin(), places.end());
}

bool CoopBattle::isCleared() {
    const SceneBattlePolicy& sides = kernel().policy;
    return !sides.GetBuildingNum(CampDefender) && !sides.GetObjectNum(CampDefender);
}

void CoopBattle::createHeroes(int frame) {
    std::vector<BattleOperationPlace> due;
    std::erase_if(m_places, [&](const BattleOperationPlace& place) {
        if (place.frame != frame) return false;
        due.push_back(place);
        return true;
    });
    for (const BattleOperationPlace& place : due) {
        if (const auto waits = std::find(m_teammateHeroes.begin(), m_teammateHeroes.end(), place.object);
            place.kind == BattleOperationPlace::Hero && waits != m_teammateHeroes.end())
            m_teammateHeroes.erase(waits);
        screen->placed(place);  // also updates how many heroes are left
        m_field->apply(place, m_teams);
    }
    m_field->recordChecksum();
    screen->UpdateUserPlaceInfoMgr(frame);
}

void CoopBattle::place(uint16_t object, BattleOperationPlace::Kind kind, Point at) {
    BattleOperationPlace place{};
    place.frame = kernel().GetCurrFPS();
    place.user = DungePlayer::Instance()->GetUserId();  // not the player's id; the servers know who sends it
    place.object = object;
    place.x = uint16_t(at.x);
    place.y = uint16_t(at.y);
    place.kind = kind;
    MultiPve_RequestBattlePlaceObject(place);
}

// --- The end of a round and of the battle

bool CoopBattle::decided() {
    if (isCleared()) return true;
    const int frame = kernel().GetCurrFPS();
    const bool isServersLastFrame = m_serverEnded && frame >= m_released;
    // This device may be behind the server: heroes whose frame is still ahead will enter.
    const bool heroesWillEnter =
        std::any_of(m_places.begin(), m_places.end(), [frame](const BattleOperationPlace& place) {
            return place.kind == BattleOperationPlace::Hero && place.frame >= frame;
        });
    const bool hasFighters = heroesWillEnter || kernel().policy.GetObjectNum(CampAttacker);
    return isServersLastFrame || (!hasFighters && (m_serverEnded || screen->IsMultiPveAllHeroDead()));
}

bool CoopBattle::waiting() {
    return Screens::isShown("MultiPveReportFrame") || Screens::isShown("PayAlertFrame");
}

void CoopBattle::endLocalLogic() { m_localEnded = true; }

void CoopBattle::MultiPve_RespBattleEnd(const MSG_RESP_MPVE_BATTLE_END& m) {
    m_roundEnded = true;
    m_towers.clear();
    m_bases.clear();
    m_defenders.clear();
    screen->ResumeAllPlace();
    const bool failed = m.kind == m.Lost || m.kind == m.Broken;
    const bool wonAll = m.kind == m.RoundWon && m.rounds == CoopRounds;
    if (!failed && !wonAll) return screen->ShowMultiPvePassClew(m.rounds);
    m_serverEnded = true;
    if (failed && !m.rounds) lose();
}

void CoopBattle::lose() {
    if (m_result == Result::Open) m_result = Result::Lost;
}

void CoopBattle::Server_MultiPve_RespRewardList(const MSG_RESP_MPVE_REWARD_LIST& m) {
    if (m_result != Result::Open) return;
    const auto rewards = Message::entries(m.rewards, m.count);
    m_rewards.assign(rewards.begin(), rewards.end());
    m_result = Result::Won;
    m_roundEnded = true;
}

void CoopBattle::leave() {
    m_serverEnded = m_localEnded = true;
    MultiPve_RequestRoomBattleExit();
}

void CoopBattle::left() {
    lose();
    m_roundEnded = m_serverEnded = true;
}

bool CoopBattle::takeResult() {
    if (!m_serverEnded || !m_localEnded || m_result == Result::Open || m_shown) return false;
    return m_shown = true;
}

void InstallCoop() {
    CoopBattle* battle = CoopBattle::Instance();
    StageHub::get().coop = battle;
    Messages::on(*battle, &CoopBattle::Server_MultiBattle_RespPlayerMagic);
    Messages::on(*battle, &CoopBattle::Server_MultiBattle_RespBattleHero);
    Messages::on(*battle, &CoopBattle::Server_MultiBattle_RespBattleSoularms);
    Messages::on(*battle, &CoopBattle::Server_MultiBattle_RespBattlePet);
    Messages::on(*battle, &CoopBattle::Server_MultiBattle_RespBattleHeroAddAttr);
    Messages::on(*battle, &CoopBattle::Server_MultiPve_RespRewardList);
    Messages::on(*battle, &CoopBattle::Server_MultiBattle_RespBattlePlaceObject);
    Messages::on(*battle, &CoopBattle::SetMultiBattleCurServerFps);
    Messages::on(*battle, &CoopBattle::MultiPve_RespBattleEnd);
    Messages::on(*battle, &CoopBattle::Server_MultiBattle_RespBattleInfo);
    Messages::on(4132, [=] { battle->Server_MultiBattle_RespBattleInfoEnd(); });
    Messages::on(*battle, &CoopBattle::Server_MultiBattle_RespDungeonTowers);
    Messages::on(*battle, &CoopBattle::Server_MultiBattle_RespDungeonBases);
    Messages::on(*battle, &CoopBattle::Server_MultiBattle_RespDungeonHeros);
    Messages::on(*battle, &CoopBattle::Server_MultiBattle_RespBattleHeroState);
}
