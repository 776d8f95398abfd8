// A battle of two players as a team. The server sends which frames may run, and when units enter, so that
// each device calculates the same battle. It has up to five rounds; heroes who survive a round fight in the
// next one, too.
#pragma once

#include <deque>
#include <memory>
#include <set>

#include "Classes/Battle/CoopField.h"
#include "Classes/Net/NetCenter/CoopMessages.h"
#include "Classes/Platform/base/Signal.h"
#include "Classes/Platform/device/StageHub.h"

// The screen of the battle. It knows which heroes the player has sent, and which of them are alive.
class CoopScreen {
public:
    virtual ~CoopScreen() = default;
    virtual void beginRound() = 0;
    virtual void settle(uint16_t hero, bool dead) = 0;           // marks a hero as sent, or as dead
    virtual void placed(const BattleOperationPlace& place) = 0;  // confirmed by the server
    // Once per frame: frees heroes whose answer is late, and the spell after its pause.
    virtual void UpdateUserPlaceInfoMgr(int frame) = 0;
    virtual void ResumeAllPlace() = 0;
    virtual bool IsMultiPveAllHeroDead() const = 0;
    virtual void ShowMultiPvePassClew(int round) = 0;
    virtual void ShowMultiPveFriendLeaveClew(bool left) = 0;
};

class CoopBattle final : public CoopPace {
public:
    static CoopBattle* Instance();

    CoopScreen* screen = nullptr;  // set once, when the feature is installed
    using Team = std::vector<const Hero*>;
    static inline Signal<const Team&, const Team&> teamsKnown;  // the player's and his teammate's
    static inline Signal<float> startsIn;                       // seconds

    // --- Messages of the server
    void begin();  // clears the data of the last battle
    void Server_MultiBattle_RespBattleInfo(const MSG_RESP_MPVE_INFO& message);
    void Server_MultiBattle_RespBattleInfoEnd();
    void Server_MultiBattle_RespPlayerMagic(const MSG_RESP_MPVE_PLAYER_MAGIC& message);
    void Server_MultiBattle_RespBattleHero(const MSG_RESP_MPVE_HERO& message);
    void Server_MultiBattle_RespBattleSoularms(const MSG_RESP_MPVE_SOULARMS& message);
    void Server_MultiBattle_RespBattlePet(const MSG_RESP_MPVE_PET& message);
    void Server_MultiBattle_RespBattleHeroAddAttr(const MSG_RESP_MPVE_HEROADDATTR& message);
    void Server_MultiBattle_RespBattleHeroState(const MSG_RESP_MPVE_HERO_STATE& message);
    void Server_MultiBattle_RespBattlePlaceObject(const MSG_RESP_MPVE_PLACE_OBJECT& message);
    void Server_MultiBattle_RespDungeonTowers(const MSG_RESP_MPVE_DUNGEON_TOWERS& message);
    void Server_MultiBattle_RespDungeonBases(const MSG_RESP_MPVE_DUNGEON_BASES& message);
    void Server_MultiBattle_RespDungeonHeros(const MSG_RESP_MPVE_DUNGEON_HEROS& message);
    void SetMultiBattleCurServerFps(const MSG_RESP_MPVE_STEP_NEXT& message);
    void MultiPve_RespBattleEnd(const MSG_RESP_MPVE_BATTLE_END& message);
    void Server_MultiPve_RespRewardList(const MSG_RESP_MPVE_REWARD_LIST& message);
    void RequestMultiPveStart();

    // --- Actions of the player
    bool mayPlace() const { return m_released > 0 && !m_roundEnded; }
    void place(uint16_t object, BattleOperationPlace::Kind kind, battle::Point at);
    void leave();       // the player leaves the battle
    void left();        // the server has confirmed that he has left
    void lose();        // the battle has ended without a list of rewards
    bool takeResult();  // true once, when the report can be shown

    // --- State
    int round() const { return m_info.round + 1; }
    // Whether the player has won rounds whose prizes he would lose by leaving.
    bool hasWonRounds() const {
        return !m_serverEnded && m_result == Result::Open && (m_info.round > 0 || m_roundEnded);
    }
    bool isWon() const { return m_result == Result::Won; }
    const std::vector<CoopReward>& rewards() const { return m_rewards; }
    int64_t partner() const;
    int spellOf(int64_t user) const;  // 0: none
    const std::map<int32_t, int32_t>& spells() const { return m_spells; }
    std::vector<Hero*> ownHeroes() const { return m_own; }
    int teammateHeroesLeft() const { return int(m_teammateHeroes.size()); }
    bool isShown() const { return m_shown; }
    const CoopField& field() const { return *m_field; }

    // --- CoopPace
    int releasedFrame() override { return m_released; }
    bool serverEnded() override { return m_serverEnded; }
    bool roundEnded() override { return m_roundEnded; }
    bool decided() override;
    bool waiting() override;
    void createHeroes(int frame) override;
    void endLocalLogic() override;

private:
    class Units;
    CoopBattle();
    ~CoopBattle() override;
    void createRound();
    void showTeams();
    static bool isCleared();
    void enter();
    template <class Wave, class Entry>
    void addWave(std::vector<std::vector<Entry>>& waves, const Wave& m);

    std::unique_ptr<Units> m_units;
    std::unique_ptr<CoopField> m_field;
    CoopTeams m_teams;
    std::map<int32_t, int32_t> m_spells;     // the spell of each player, by the lower 32 bits of his id
    std::vector<Hero*> m_own;                // only for the screen: copies of these heroes fight
    std::vector<uint16_t> m_teammateHeroes;  // the teammate's heroes who haven't entered yet
    std::map<uint16_t, uint8_t> m_states;
    std::vector<BattleOperationPlace> m_places;

    MSG_RESP_MPVE_INFO m_info{};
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
    bool m_shown = false;  // whether the report was shown
    std::vector<CoopReward> m_rewards;
};
