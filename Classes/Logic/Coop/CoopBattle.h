// A battle of two players as a team. The server sends which frames may run, and when units enter, so that
// each device calculates the same battle. It has up to five rounds; heroes who survive a round fight in the
// next one, too.
#pragma once

#include <map>
#include <memory>
#include <vector>

#include "Classes/Battle/CoopField.h"
#include "Classes/Net/NetCenter/CoopMessages.h"
#include "Classes/Platform/base/Signal.h"
#include "Classes/Platform/device/StageHub.h"

// The screen of the battle. It knows which heroes the player has sent, and which of them are alive.
class CoopScreen {
public:
    using HeroState = MSG_RESP_MPVE_HERO_STATE::State;

    virtual ~CoopScreen() = default;
    virtual void beginRound() = 0;
    virtual void settle(uint16_t hero, HeroState state) = 0;     // marks a hero as sent, or as dead
    virtual void placed(const BattleOperationPlace& place) = 0;  // confirmed by the server
    // Once per frame: frees heroes whose answer is late, and the spell after its pause.
    virtual void UpdateUserPlaceInfoMgr(int frame) = 0;
    virtual void ResumeAllPlace() = 0;  // frees all heroes that the server hasn't confirmed
    virtual bool IsMultiPveAllHeroDead() const = 0;
    virtual void ShowMultiPvePassClew(int round) = 0;            // announces a round that was won, from 1
    virtual void ShowMultiPveFriendLeaveClew(bool hasLeft) = 0;  // shows whether the teammate has left
};

class CoopBattle final : public CoopPace {
public:
    static CoopBattle* Instance();

    CoopScreen* screen = nullptr;  // set once, when the feature is installed
    using Team = std::vector<const Hero*>;
    static inline Signal<const Team&, const Team&> teamsKnown;  // the player's and his teammate's
    static inline Signal<float> startsIn;                       // seconds until the first round

    void begin();  // called before the first message of a battle: clears the data of the last one

    // --- Messages with both teams
    void Server_MultiBattle_RespPlayerMagic(const MSG_RESP_MPVE_PLAYER_MAGIC& message);
    void Server_MultiBattle_RespBattleHero(const MSG_RESP_MPVE_HERO& message);
    void Server_MultiBattle_RespBattleSoularms(const MSG_RESP_MPVE_SOULARMS& message);
    void Server_MultiBattle_RespBattlePet(const MSG_RESP_MPVE_PET& message);
    void Server_MultiBattle_RespBattleHeroAddAttr(const MSG_RESP_MPVE_HEROADDATTR& message);

    // --- Messages with a round. After `Server_MultiBattle_RespBattleInfoEnd`, it is complete
    void Server_MultiBattle_RespBattleInfo(const MSG_RESP_MPVE_INFO& message);
    void Server_MultiBattle_RespBattleHeroState(const MSG_RESP_MPVE_HERO_STATE& message);
    void Server_MultiBattle_RespDungeonTowers(const MSG_RESP_MPVE_DUNGEON_TOWERS& message);
    void Server_MultiBattle_RespDungeonBases(const MSG_RESP_MPVE_DUNGEON_BASES& message);
    void Server_MultiBattle_RespDungeonHeros(const MSG_RESP_MPVE_DUNGEON_HEROS& message);
    void Server_MultiBattle_RespBattleInfoEnd();
    void RequestMultiPveStart();  // called when the player has waited for `startsIn`

    // --- Messages while the battle runs, and at its end
    void Server_MultiBattle_RespBattlePlaceObject(const MSG_RESP_MPVE_PLACE_OBJECT& message);
    // Lets the battle run up to a frame. The first of these messages in a round also starts the round.
    void SetMultiBattleCurServerFps(const MSG_RESP_MPVE_STEP_NEXT& message);
    void MultiPve_RespBattleEnd(const MSG_RESP_MPVE_BATTLE_END& message);
    void Server_MultiPve_RespRewardList(const MSG_RESP_MPVE_REWARD_LIST& message);

    // --- Actions of the player
    bool mayPlace() const { return m_released > 0 && !m_roundEnded; }
    // Requests that a hero enters or a spell is cast. `object`: the id of the hero or spell.
    void place(uint16_t object, BattleOperationPlace::Kind kind, battle::Point at);
    void leave();
    void confirmLeft();  // called when the server has confirmed that the player has left
    // Returns true once: when the report has to be shown.
    bool takeResult();

    // --- State
    int round() const { return m_info.round + 1; }  // from 1
    // Whether the player has won rounds whose prizes he would lose by leaving.
    bool hasWonRounds() const {
        return !m_serverEnded && m_result == Result::Open && (m_info.round > 0 || m_roundEnded);
    }
    bool isWon() const { return m_result == Result::Won; }
    const std::vector<CoopReward>& rewards() const { return m_rewards; }
    int64_t teammate() const;         // user id; 0: none
    int spellOf(int64_t user) const;  // 0: none
    std::vector<Hero*> ownHeroes() const { return m_own; }
    int teammateHeroesLeft() const { return int(m_teammateHeroes.size()); }
    bool isReportShown() const { return m_isReportShown; }  // also after the report has closed
    const CoopField& field() const { return *m_field; }

    // --- Functions of `CoopPace`, which StageHub.h explains
    int releasedFrame() override { return m_released; }
    bool serverEnded() override { return m_serverEnded; }
    bool roundEnded() override { return m_roundEnded; }
    bool decided() override;
    bool waiting() override;
    void createHeroes(int frame) override;
    void endLocalLogic() override { m_localEnded = true; }

private:
    class Units;
    CoopBattle();
    ~CoopBattle() override;
    void showTeams();  // shows both teams on the loading screen
    void createRound();
    void clearField();    // removes what the previous round has left
    void settleHeroes();  // marks heroes who have fought in earlier rounds
    void addDefenders();
    void enter();  // opens the battle's screen
    static bool isCleared();
    void lose();  // the battle has ended without a list of rewards

    std::unique_ptr<Units> m_units;
    std::unique_ptr<CoopField> m_field;
    CoopTeams m_teams;
    std::map<int32_t, int32_t> m_spells;         // the spell of each player, by the lower 32 bits of his id
    std::vector<Hero*> m_own;                    // only for the screen: copies of these heroes fight
    std::vector<uint16_t> m_teammateHeroes;      // the teammate's heroes who haven't entered yet
    std::vector<BattleOperationPlace> m_places;  // operations whose frame hasn't run yet

    // The current round, or the next one before it begins.
    MSG_RESP_MPVE_INFO m_info{};
    std::map<uint16_t, uint8_t> m_states;  // of the player's heroes, as `MSG_RESP_MPVE_HERO_STATE::State`
    // Each message about towers, porches or heroes is an entry here.
    std::vector<std::vector<PveTeamTower>> m_towers;
    std::vector<std::vector<PveTeamHeroBase>> m_bases;
    std::vector<std::vector<PveTeamHero>> m_defenders;

    int m_released = 0;          // the first frame that may not run yet
    bool m_first = false;        // the next round is the first one
    bool m_created = false;      // whether the current round's units are on the field
    bool m_roundEnded = false;   // the server has ended the round; this device may still have frames to play
    bool m_serverEnded = false;  // the whole battle has ended, or the player has left it
    bool m_localEnded = false;   // this device has played the last frame, or the player has left
    enum class Result { Open, Lost, Won } m_result = Result::Open;
    bool m_isReportShown = false;
    std::vector<CoopReward> m_rewards;
};
