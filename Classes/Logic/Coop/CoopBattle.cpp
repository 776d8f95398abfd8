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

template <class Wave, class Entry>
void addWave(std::vector<std::vector<Entry>>& waves, const Wave& m) {
    const auto entries = Message::entries(m.entries, m.count);
    waves.emplace_back(entries.begin(), entries.end());
}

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
    void lands(Hero& hero, Point at) override {
        constexpr int directions = 8;
        BattleNodes::add(hero, at, engine::randomInt() % directions);
    }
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
    m_first = m_created = m_serverEnded = m_roundEnded = m_localEnded = m_isReportShown = false;
    m_result = Result::Open;
    m_rewards.clear();
    m_field->forget();
    screen->ShowMultiPveFriendLeaveClew(false);
    g_BattleType = BattleTeamDungeon;
    GetMainPlayer()->CheckBattle();
}

// --- Heroes and spells of both players

int64_t CoopBattle::teammate() const {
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

// Shows both teams on the loading screen. The heroes are only made for that.
void CoopBattle::showTeams() {
    std::vector<Hero*> made;
    Team own, theirs;
    for (const RoomPlayerHero& entry : m_teams.heroes) {
        Hero* hero = m_teams.specOf(entry).make();
        if (!hero) continue;
        made.push_back(hero);
        (entry.owner == me() ? own : theirs).push_back(hero);
    }
    teamsKnown(own, theirs);
    for (Hero* hero : made) GameObjectManager::Instance()->DestoryObject(hero);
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
    if (m_serverEnded) return;  // the player has left: the round is only for others
    if (GameLogic::Instance()->GetState() != StateCoopRoom) {
        constexpr float toLookAtTheTeams = 3;
        m_first = true;
        startsIn(toLookAtTheTeams);
    }
    m_created = false;
}

void CoopBattle::RequestMultiPveStart() {
    // The seed comes with each round, so that it isn't set here.
    SceneBattleInterface::Instance()->SetBattleMode(
        {.head = {}, .target = MSG_RESP_BATTLE_OPERATION::OfBase});
    MultiPve_RequestBattleStart();
}

void CoopBattle::SetMultiBattleCurServerFps(const MSG_RESP_MPVE_STEP_NEXT& message) {
    m_released = message.frame;
    if (m_serverEnded || m_created) return;
    m_created = true;
    createRound();
}

void CoopBattle::createRound() {
    if (m_first)
        SceneManager::GetInstance()->GetScene(SceneKind::Battle, m_info.map);  // creates the scene
    else
        clearField();
    DungePlayer::Instance()->clearTown();
    m_field->begin(m_info, m_first);
    // Heroes who go on to this round enter at frame 0. Other operations were for the last round.
    std::erase_if(m_places, [](const BattleOperationPlace& place) { return place.frame != 0; });
    settleHeroes();
    addDefenders();
    if (m_first) enter();
    m_field->guard(m_teams);
    if (m_first)
        GameAIManager::Instance()->setCurrHome(DungePlayer::Instance());
    else
        GameAIManager::Instance()->startBattle();
    m_first = false;
    if (scene()) scene()->ShowDefenseView();
    m_roundEnded = m_localEnded = false;
    screen->beginRound();
}

void CoopBattle::clearField() {
    GameAIManager::Instance()->endBattle();
    kernel().EndBattle();
    if (!scene()) return;
    scene()->ResetAll();
    scene()->GetMapLayer()->ShowMapNode();
}

void CoopBattle::settleHeroes() {
    using State = CoopScreen::HeroState;
    // Heroes without a state haven't been sent yet, and stay available.
    for (auto [hero, state] : m_states)
        if (state == State::Settled || state == State::Dead) screen->settle(hero, State(state));
}

void CoopBattle::addDefenders() {
    // The first messages about towers, porches and heroes belong together, then the second ones, and so on.
    for (size_t i = 0; i < m_towers.size(); ++i) {
        CoopWave wave{.towers = m_towers[i], .bases = {}, .heroes = {}};
        if (i < m_bases.size()) wave.bases = m_bases[i];
        if (i < m_defenders.size()) wave.heroes = m_defenders[i];
        m_field->add(m_info, wave);
    }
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
    const auto laterOnes =
        std::stable_partition(m_places.begin(), m_places.end(),
                              [=](const BattleOperationPlace& place) { return place.frame == frame; });
    const std::vector<BattleOperationPlace> due(m_places.begin(), laterOnes);
    m_places.erase(m_places.begin(), laterOnes);
    for (const BattleOperationPlace& place : due) {
        if (place.kind == BattleOperationPlace::Hero) {
            const auto waiting = std::ranges::find(m_teammateHeroes, place.object);
            if (waiting != m_teammateHeroes.end()) m_teammateHeroes.erase(waiting);
        }
        screen->placed(place);  // also shows how many heroes the teammate has left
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

void CoopBattle::confirmLeft() {
    lose();
    m_roundEnded = m_serverEnded = true;
}

bool CoopBattle::takeResult() {
    if (!m_serverEnded || !m_localEnded || m_result == Result::Open || m_isReportShown) return false;
    m_isReportShown = true;
    return true;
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
    // This message has no record.
    Messages::on(4132, [=] { battle->Server_MultiBattle_RespBattleInfoEnd(); });
    Messages::on(*battle, &CoopBattle::Server_MultiBattle_RespDungeonTowers);
    Messages::on(*battle, &CoopBattle::Server_MultiBattle_RespDungeonBases);
    Messages::on(*battle, &CoopBattle::Server_MultiBattle_RespDungeonHeros);
    Messages::on(*battle, &CoopBattle::Server_MultiBattle_RespBattleHeroState);
}
