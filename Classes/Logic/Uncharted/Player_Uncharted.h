// The state of the uncharted lands: the season, and the player's floor with its monsters. `UnchartedPlayer`
// shows the map and moves the hero on it.
#pragma once

#include <optional>

#include "Classes/Data/StaticDB_Uncharted.h"
#include "Classes/Net/NetCenter/BossRecords.h"
#include "Classes/Net/NetCenter/UnchartedMessages.h"
#include "Classes/Net/RequestLock.h"
#include "Classes/Platform/base/Signal.h"

class Player_Uncharted {
public:
    static Player_Uncharted* Instance();

    // --- The season
    // `Ranking`: the season has ended, and its scores are counted. `Prepares`: the next season is being
    // prepared.
    enum Status : int { Unknown = -1, Running = 0, Closed = 1, Ranking = 2, Prepares = 3 };
    // Whether a season runs, and whether its ranking can be opened.
    bool IsActive() const { return m_status == Running && m_season > 0; }
    bool IsRankActive() const { return (m_status == Running || m_status == Ranking) && m_season > 0; }
    float scoreSeconds() const { return m_scoreSeconds; }  // seconds in which the score still counts
    std::string GetErrorStatusTime() const;  // text: why the lands are closed; empty: open, or not known
    // The reward for the last season.
    const MSG_RESP_UNCHARTED_SEASON_REWARD& reward() const { return m_reward; }

    // --- The floor
    const MSG_RESP_UNCHARTED_INFO& info() const { return m_info; }
    int GetSp() const { return m_status == Unknown ? 0 : m_info.sp; }  // stamina
    int floor() const { return m_info.floor; }
    bool isLastFloor() const;
    bool hasNewFloor() const { return m_newFloor; }  // a new floor that isn't shown yet
    const T_UNC_PLOT* GetPlotInfo(int cell) const;   // null outside the map
    // Null if the cell has no monsters.
    const UnchartedMonster* GetMonster(int cell) const;
    bool hasBoss(int cell) const { return !m_info.map.noBoss && m_info.map.bossCell == cell; }
    int GetKillGem() const;  // price in sparks for which a lost battle counts as won

    // --- What the player does
    // Requests the floor, and opens its map when the answer has arrived. Returns false if he can't enter: he
    // lacks battle power, or has requested a battle.
    bool GoToUncharted();
    void ReturnUnchartedFromBattle();
    // Requests the next floor, or the current floor anew.
    void UnchartedRefresh(UnchartedMove kind);
    // Requests the line-up of the monsters on a cell. Until it arrives, which `monstersKnown` reports,
    // `GetMonsterLineUp` is empty.
    void MyRequestUnchartedMonsterLineup(int cell);
    const std::optional<UnchartedMonsters>& GetMonsterLineUp() const { return m_monsters; }
    static inline Signal<> monstersKnown;
    // Offers to use a snack, or tells the player why he can't.
    void BuySp();
    static bool hasSnack();
    void UpdatePower(int sp);  // the stamina has changed

    void Clear();                // forgets everything: at logins, and when the player enters
    void Update(float seconds);  // called once a second
    void HandleErrorStatus();    // a server's answer has shown that the season is over
    void Server_RespUnchartedInfo(const MSG_RESP_UNCHARTED_INFO& message);
    void Server_RespUnchartedRefresh(const MSG_RESP_UNCHARTED_REFRESH& message);
    void Server_RespUnchartedSycnMapinfo(const MSG_RESP_UNCHARTED_SYNC_MAPINFO& message);
    void Server_RespUnchartedMonsterLineup(const UnchartedMonsters& message);
    void Server_RespUnchartedSeasonReward(const MSG_RESP_UNCHARTED_SEASON_REWARD& message);

private:
    void clearFloor();
    bool canEnter() const { return m_status >= Running && m_status <= Prepares; }
    void enter();
    void openClouds();
    void askMonsters();

    int m_status = Unknown;  // a `Status`, or another number that the server has sent
    float m_scoreSeconds = 0;
    float m_season = 0;       // seconds until the season, or the pause between two, ends
    bool m_newFloor = false;  // a new floor has arrived: it is shown once clouds cover the screen
    alignas(4) MSG_RESP_UNCHARTED_INFO m_info{};  // packed, but references to its numbers need alignment
    std::optional<UnchartedMonsters> m_monsters;
    // The cell whose monsters are wanted, and the cell of the last request. If they differ, the next request
    // waits for the answer to the last one.
    int m_wantedCell = 0, m_requestedCell = 0;
    RequestLock m_monstersAsked{[this] {
        if (!m_monstersAsked.isTaken() && m_requestedCell != m_wantedCell) askMonsters();
    }};
    MSG_RESP_UNCHARTED_SEASON_REWARD m_reward{};
    // While the player waits for the map or for another floor, clouds cover the screen. The clouds open when
    // the answer arrives, or when it is lost.
    RequestLock m_mapAsked{[this] { openClouds(); }}, m_floorAsked{[this] { openClouds(); }};
};
