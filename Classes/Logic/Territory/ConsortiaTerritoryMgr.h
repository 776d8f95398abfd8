// The guilds' war for territory: its timetable, the map with its forts, and the player's line-ups, which
// march over the roads and fight by themselves. It has three rounds of 20 minutes. Heroes who have died
// return in the next round.
#pragma once

#include <functional>
#include <map>
#include <vector>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Logic/Territory/GraphRegion.h"
#include "Classes/Net/NetCenter/TerritoryMessages.h"
#include "Classes/Net/RequestLock.h"
#include "Classes/Platform/base/Signal.h"
#include "engine/base/Ref.h"

class ConsortiaTerritoryMgr : public engine::Ref {
public:
    static constexpr int Lineups = TerritoryRules::Lineups, Rounds = TerritoryRules::Rounds;
    // Other guilds fight at the fort where the player wants to go.
    static constexpr uint32_t TextOthersFight = 101023;
    using enum MSG_RESP_TERRITORY_TIME::Phase;
    enum MapState { Outside = 0, Loading = 1, OnMap = 2, InBackground = 3, Over = 4 };
    enum TY_Flag { Green = 0, Purple = 1, Blue = 2, RedFlag = 3, Grey = 4 };
    // Marked: the line-up only passes through the fort, and doesn't fight for it.
    enum STATUS_TY_LINEUP {
        Nowhere = 0,
        Stands = 1,
        StandsMarked = 2,
        Marches = 3,
        MarchesMarked = 4,
        IsFighting = 5
    };

    static inline Signal<const std::string&> armyNews;  // about line-ups, for the guild's chat
    static inline Signal<int> fortChanged;

    static ConsortiaTerritoryMgr* Instance();
    void Clear();
    void Update(float seconds);  // once a second

    // --- The timetable
    bool IsTerritoryInit() const { return m_time.userId; }
    bool IsNeedReqTerritory() const;  // whether the timetable has to be requested
    const MSG_RESP_TERRITORY_TIME& time() const { return m_time; }
    // Whether the server has confirmed the guild's enrolment since the login; false again when the war has
    // begun.
    bool isEnrolled() const { return m_enrolled; }
    int64_t secondsLeft() const { return int64_t(m_phaseLeft); }
    int rankedGuilds() const { return m_ranked; }
    void MyRequestTerritoryTime();
    void MyRequestTerritoryEnroll(int slot);
    void MyRequestTerritoryReward();
    void CheckConsortiaRank();  // requests the ranking of guilds unless it is known; see `rankedGuilds`
    static bool IsHaveTyRallyQualification();  // whether the player may call the guild to a fort

    // --- Entering and leaving
    void GotoTerritoryWorld();      // opens the map
    void OnTYEnterForeground();     // loads the map, or shows it again
    void OnTYEnterBackground();     // called when the player leaves the map for a battle or a line-up
    void GotoTerritoryFormation();  // opens the screen for line-ups
    void ExitTerritory();
    MapState world() const { return m_world; }
    int round() const { return m_round; }
    int roundSeconds() const { return int(m_roundLeft); }

    // --- The map. When `changes()` has risen, its forts and roads have to be drawn anew.
    int changes() const { return m_changes; }
    const Stronghold& map() const { return m_map; }
    const TerritoryFort* GetTerritoryFort(int fort) const;
    const TerritoryConsortia* GetTyConsortiaByID(uint32_t guildId) const;
    // The guild whose camp this is; null: none.
    const TerritoryConsortia* GetTyConsortiaByCampFortID(int fort) const;
    TY_Flag GetTyConsoritiaFlag(uint32_t guildId) const;
    static std::string flagPicture(TY_Flag flag);
    std::string GetTyConsoritiaFlagRes(uint32_t guildId) const {
        return flagPicture(GetTyConsoritiaFlag(guildId));
    }
    bool isOwn(int fort) const;                                  // held by the player's guild
    bool IsNeighbourFortCanGoTo(int fort) const;                 // false: other guilds fight there
    const TerritoryFortInfo3* GetCheckFortInfo(int fort) const;  // number of line-ups there; null: not known
    int rally() const { return m_enter.rally; }  // the fort to which the guild is called; 0: none

    // --- Line-ups. Null for an empty one.
    const TerritoryLineup* GetTerritoryLineup(int index) const;
    STATUS_TY_LINEUP GetLineupStatus(int index) const;
    bool IsTerritoryLineupMoving(int index) const;
    bool IsTerritoryLineupFighting(int index) const { return GetLineupStatus(index) == IsFighting; }
    float GetTeamMoveTime(int index) const;  // seconds until it arrives
    const std::vector<uint8_t>& GetReservePath(int index) const { return m_paths[size_t(index)]; }
    void SetReservePath(int index, std::vector<uint8_t> path);
    std::vector<uint8_t> deadHeroes() const;

    struct Place {
        uint8_t hero, cell;
    };
    void MyRequestTySetLineup(int index, const std::vector<Place>& heroes);
    void MyRequestTerritoryMove(int index, int fort);
    void MyRequestTerritoryRally(int fort);

    // --- The line-ups of other members of the guild
    struct MemberLineup {
        int64_t userId;
        TerritoryLineup lineup;
        double arrives;  // time of arrival, by the engine's clock
        float secondsLeft() const;
    };
    const std::vector<MemberLineup>& memberLineups() const { return m_memberLineups; }

    // --- Battles to watch
    enum Watching { NotWatching = 0, HasVideos = 1, WaitsForVideos = 2, Stopped = 3 };
    enum WatchNews { BattleBegins, BattleOver, NextIsAwaited, FortDecided };
    static inline Signal<WatchNews> watchChanged;
    void MyRequestTerritoryWatch(int fort);
    void WatchTerritoryBattle();
    // The video has ended: continues with the next one, waits for it, or shows who has the fort.
    void FinishTerritoryBattle();
    void ReturnHomeFromTyBattle();
    // Called when the next battle hasn't arrived. The third time at the same fort, notifies the server.
    void LogWaitNextBattleTimeOver();
    const TerritoryBattleVideoEx* GetTyCurBattleVideo() const;  // null: there is none
    const TerritoryBattleVideoHeroAddAttr* GetVideoHeroAddAttr(uint16_t video) const;
    int watchedFort() const { return m_watchedFort; }
    uint32_t watchedAttacker() const { return m_attacker; }
    uint32_t watchedDefender() const { return m_defender; }
    // The guild that holds the fort after the fight; `NotDecided` while it goes on.
    static constexpr int64_t NotDecided = -1;
    int64_t watchedWinner() const { return m_winner; }

    // --- The end of the war. Ranks begin at 0, and equal guilds share one.
    const MSG_RESP_TERRITORY_RESULT& result() const { return m_result; }
    struct Ranked {
        TerritoryConsortiaRanker guild;
        int rank;
    };
    static std::vector<Ranked> SortBattleRank(std::span<const TerritoryConsortiaRanker> guilds);

    void Server_RespTerritoryTime(const MSG_RESP_TERRITORY_TIME& m);
    void Server_RespTerritoryEnroll(const MSG_RESP_TERRITORY_ENROLL& m);
    void Server_RespTerritoryReward(const MSG_RESP_TERRITORY_REWARD& m);
    void Server_RespTerritoryConsortiaRank(const MSG_RESP_TERRITORY_CONSORTIA_RANK& m);
    void RespTerritoryEnter(const MSG_RESP_TERRITORY_ENTER& m);
    void RespTerritoryLineUp(const MSG_RESP_TERRITORY_LINEUP& m);
    void RespTerritoryLineupPetinfo(const MSG_RESP_TERRITORY_LINEUP_PETINFO& m);
    void RespTerritorySetLineUp(const MSG_RESP_TERRITORY_SET_LINEUP& m);
    void RespTerritoryMove(const MSG_RESP_TERRITORY_MOVE& m);
    void RespTerritoryUpdateLineup(const MSG_RESP_TERRITORY_UPDATE_LINEUP& m);
    void RespTerritoryUpdateFort(const MSG_RESP_TERRITORY_UPDATE_FORT& m);
    void RespTerritoryRally(const MSG_RESP_TERRITORY_RALLY& m);
    void RespTerritoryFortInfo(const MSG_RESP_TERRITORY_FORTINFO& m);
    void RespTerritoryResult(const MSG_RESP_TERRITORY_RESULT& m);
    void RespTerritorySelfArmyStatus(const MSG_RESP_TERRITORY_SELFARMYSTATUS& m);
    void RespTerritoryWatch(const MSG_RESP_TERRITORY_WATCHEX& m);
    void RespTerritoryHeroAddAttr(const MSG_RESP_TERRITORY_WATCH_HEROADDATTR& m);

private:
    // Line-ups in the server's messages. A player has fewer: `Lineups`.
    static constexpr int MostLineups = std::size(MSG_RESP_TERRITORY_LINEUP{}.lineups);

    static uint32_t ownGuild();  // id of the player's guild; 0: none
    bool fights() const { return m_round >= 1 && m_round <= Rounds; }
    // Also true in the background, and after the war.
    bool isOnMap() const { return m_world >= OnMap; }

    // --- Entering and leaving
    void clearWorld();
    void load(float);
    bool loadStep();
    void build();
    void enterRound(int round, float seconds);
    void readRound();  // computes the round from the time that is left

    // --- TerritoryLineups.cpp
    void updateStatus(int index);
    void checkForts(float seconds);
    void goOn(int index);  // sends the line-up to the next fort on its path
    void askAgain(int index);
    void CheckPets(int index);
    void updateMemberLineup(const MSG_RESP_TERRITORY_UPDATE_LINEUP& m);
    void MyRequestTySyncLineup(const TerritoryLineup& lineup) const;

    // --- TerritoryWatching.cpp
    void clearWatching();
    void askForVideos();
    void checkWatching();
    void poll(float seconds);  // requests new battles now and then
    void tellWatcher(WatchNews news);

    MSG_RESP_TERRITORY_TIME m_time{};
    bool m_enrolled = false;
    float m_phaseLeft = 0;
    bool m_rankKnown = false;
    int m_ranked = 0;
    RequestLock m_timeAsked, m_enterAsked, m_watchAsked;

    MapState m_world = Outside;
    int m_step = 0, m_tile = 0;  // progress of loading
    int m_round = 0;
    float m_roundLeft = 0;
    int m_changes = 0;
    Stronghold m_map;
    MSG_RESP_TERRITORY_ENTER m_enter{};
    MSG_RESP_TERRITORY_LINEUP m_lineups{};
    MSG_RESP_TERRITORY_LINEUP_PETINFO m_pets{};
    MSG_RESP_TERRITORY_RESULT m_result{};
    std::map<int, TerritoryFort> m_forts;
    std::map<uint32_t, TY_Flag> m_flags;  // by guild; colours are given in the order of the server's list
    std::array<STATUS_TY_LINEUP, MostLineups> m_status{};
    std::array<double, MostLineups> m_arrives{};  // time of arrival, by the engine's clock
    std::vector<MemberLineup> m_memberLineups;
    std::array<std::vector<uint8_t>, MostLineups> m_paths;
    // How many line-ups are at forts; deleted after `m_checkLeft` seconds.
    std::vector<TerritoryFortInfo3> m_checked;
    float m_checkLeft = 0;

    Watching m_watching = NotWatching;
    bool m_nextIsAwaited = false;  // the player watches an empty map until the next battle arrives
    int m_watchedFort = 0;
    uint32_t m_attacker = 0, m_defender = 0;
    int64_t m_winner = NotDecided;
    std::vector<TerritoryBattleVideoEx> m_videos;  // the battle that is shown or comes next, and later ones
    TerritoryBattleVideoEx m_video{};              // the battle before them
    std::vector<TerritoryBattleVideoHeroAddAttr> m_skins;
    std::map<int, int> m_emptyPolls;  // how often the next battle of a fort hasn't arrived
    float m_untilPoll = 0;            // seconds until more videos are requested; 0: never
};
