// The guilds' war for territory: its timetable, the map with its forts, and the player's line-ups, which
// march over the roads and fight by themselves. It has three rounds of 20 minutes. Heroes who have died
// return in the next round.
//
// ConsortiaTerritoryMgr.cpp has the timetable, the rounds and the end of the war, TerritoryMap.cpp the map,
// TerritoryLineups.cpp the line-ups, and TerritoryWatching.cpp the battles that the player watches.
#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <span>
#include <string>
#include <vector>

#include "Classes/Logic/Territory/GraphRegion.h"
#include "Classes/Net/NetCenter/TerritoryMessages.h"
#include "Classes/Net/RequestLock.h"
#include "Classes/Platform/base/Signal.h"
#include "engine/base/Ref.h"

class ConsortiaTerritoryMgr : public engine::Ref {
public:
    static constexpr int Lineups = TerritoryRules::Lineups, Rounds = TerritoryRules::Rounds;
    // Ids of texts. The screens of the war show them, too.
    enum : uint32_t {
        TextNotAllowed = 101018,  // only some members can enrol the guild
        TextEnrolled = 101019,
        TextOthersFight = 101023,  // other guilds fight at the fort where the player wants to go
        TextIsFighting = 101024    // the line-up is fighting, so that it can't be changed
    };
    using enum MSG_RESP_TERRITORY_TIME::Phase;
    enum MapState {
        Outside = 0,
        Loading = 1,
        OnMap = 2,
        InBackground = 3,  // the player changes his line-ups or watches a battle
        Over = 4           // the war has ended
    };
    enum TY_Flag { Green = 0, Purple = 1, Blue = 2, Red = 3, Grey = 4 };  // `Grey`: not a guild in this war
    // InTransit: the line-up only passes through the fort, and doesn't fight for it.
    enum STATUS_TY_LINEUP {
        Nowhere = 0,
        Stands = 1,
        StandsInTransit = 2,
        Marches = 3,
        MarchesInTransit = 4,
        IsFighting = 5
    };

    // A text about the battle of one of the player's line-ups, for the guild's chat.
    static inline Signal<const std::string&> armyNews;
    static inline Signal<int> fortChanged;  // value: the fort's id

    static ConsortiaTerritoryMgr* Instance();
    void Clear();
    void Update(float seconds);  // once a second

    // --- The timetable
    bool IsTerritoryInit() const { return m_time.userId; }  // whether the timetable has arrived
    bool IsNeedReqTerritory() const;                        // whether the timetable has to be requested
    const MSG_RESP_TERRITORY_TIME& time() const { return m_time; }
    int64_t secondsLeft() const { return int64_t(m_phaseLeft); }  // seconds until the next phase
    // Whether the server has confirmed the guild's enrolment since the login. Becomes false when the war
    // begins.
    bool isEnrolled() const { return m_enrolled; }
    void MyRequestTerritoryTime();
    void MyRequestTerritoryEnroll(int slot);  // `slot`: the war of the day, from 1
    void MyRequestTerritoryReward();
    void CheckConsortiaRank();  // requests the ranking of guilds unless it is known
    // How many guilds the ranking has; 0 also if it isn't known.
    int rankedGuilds() const { return m_ranked; }
    // The present round, from 1; 0: the player isn't on the map; `Rounds` + 1: the war is over.
    int round() const { return m_war.round; }
    int roundSecondsLeft() const { return int(m_war.roundLeft); }

    // --- Entering and leaving the map
    MapState mapState() const { return m_mapState; }
    void GotoTerritoryWorld();      // requests the war's state, and loads the map
    void GotoTerritoryFormation();  // opens the screen for line-ups
    void ExitTerritory();
    // Called when the player leaves the map for a battle or a line-up.
    void OnTYEnterBackground();
    // Called when the player returns: shows the map again, or forgets it if the war is over. If he wasn't on
    // the map before, begins to load it.
    void OnTYEnterForeground();

    // --- The map. When `changes()` has risen, its forts and roads have to be drawn anew.
    int changes() const { return m_changes; }
    const Stronghold& map() const { return m_map; }
    const TerritoryFort* GetTerritoryFort(int fort) const;  // null for an unknown fort
    // These return null for a guild that isn't in the war, and for a fort that is no guild's camp.
    const TerritoryConsortia* GetTyConsortiaByID(uint32_t guildId) const;
    const TerritoryConsortia* GetTyConsortiaByCampFortID(int fort) const;
    TY_Flag GetTyConsoritiaFlag(uint32_t guildId) const;
    std::string GetTyConsoritiaFlagRes(uint32_t guildId) const;  // the picture of its flag
    bool isOwn(int fort) const;                                  // held by the player's guild
    bool IsNeighbourFortCanGoTo(int fort) const;                 // false: other guilds fight there
    // The number of line-ups at a fort; null if the player hasn't requested it in the last seconds.
    const TerritoryFortLineups* GetCheckFortInfo(int fort) const;
    int rally() const { return m_war.enter.rally; }  // the fort to which the guild is called; 0: none
    static bool IsHaveTyRallyQualification();        // whether the player may call the guild to a fort
    // Calls the guild to the fort. If the guild is already called there, ends the call.
    void MyRequestTerritoryRally(int fort);

    // --- The player's line-ups. `index`: from 0
    const TerritoryLineup* GetTerritoryLineup(int index) const;  // null if the line-up has no heroes
    STATUS_TY_LINEUP GetLineupStatus(int index) const;
    bool IsTerritoryLineupMoving(int index) const;
    bool IsTerritoryLineupFighting(int index) const { return GetLineupStatus(index) == IsFighting; }
    float GetTeamMoveTime(int index) const;  // seconds until it reaches the next fort; 0: it doesn't march
    // The forts over which a line-up marches on by itself. The first one is where it is, or where it arrives
    // next. Empty: it stays there.
    const std::vector<uint8_t>& GetReservePath(int index) const { return m_war.paths[size_t(index)]; }
    void SetReservePath(int index, std::vector<uint8_t> path);
    std::vector<uint8_t> deadHeroes() const;  // ids of his heroes who can't fight before the next round

    struct Place {
        uint8_t hero, cell;  // id of the hero, and his square from 1 to 9
        friend bool operator==(const Place&, const Place&) = default;
    };
    // Dead heroes are left out. If all are dead, the player is told so instead.
    void MyRequestTySetLineup(int index, const std::vector<Place>& heroes);
    // The heroes of the last `MyRequestTySetLineup`; empty once the server has answered, or if its answer is
    // lost.
    std::vector<Place> sentLineup(int index) const;
    // Sends a line-up to a fort. Does nothing if no road leads there, or if other guilds fight there.
    void MyRequestTerritoryMove(int index, int fort);

    // --- The line-ups of other members of the guild
    struct MemberLineup {
        int64_t userId;
        TerritoryLineup lineup;
        double arrives;             // when the line-up reaches its target, in ms of `Time::now`
        float secondsLeft() const;  // seconds until the line-up arrives; 0: it has arrived
    };
    const std::vector<MemberLineup>& memberLineups() const { return m_war.memberLineups; }

    // --- Battles to watch. The screen `TerritoryBattleWatchFrame` follows `watchChanged`.
    enum WatchNews {
        BattleBegins,
        BattleOver,     // the battle is over, and the next one is ready
        NextIsAwaited,  // the battle is over, but the next one hasn't arrived yet
        FortDecided     // no further battle follows; see `watchedWinner`
    };
    static inline Signal<WatchNews> watchChanged;
    void MyRequestTerritoryWatch(int fort);
    void WatchTerritoryBattle();   // shows the next battle if it has arrived
    void FinishTerritoryBattle();  // called when the video of a battle has ended
    // Ends watching, and returns to where the player was before: usually the war's map, not his home.
    void ReturnHomeFromTyBattle();
    // Called when the next battle hasn't arrived in time. The third time at the same fort, it is reported to
    // the servers.
    void LogWaitNextBattleTimeOver();
    const TerritoryBattleVideoEx* GetTyCurBattleVideo() const;  // null: there is none
    // The bonuses that the heroes in a video have from skins; null if they haven't arrived.
    const TerritoryBattleVideoHeroAddAttr* GetVideoHeroAddAttr(uint16_t video) const;
    int watchedFort() const { return m_watch.fort; }
    uint32_t watchedAttacker() const { return m_watch.attacker; }  // ids of guilds; 0: none
    uint32_t watchedDefender() const { return m_watch.defender; }
    // The guild that holds the fort after the fight, or 0; `NotDecided` while it goes on.
    static constexpr int64_t NotDecided = -1;
    int64_t watchedWinner() const { return m_watch.winner; }

    // --- The end of the war
    // `userId` 0: there is no result yet.
    const MSG_RESP_TERRITORY_RESULT& result() const { return m_war.result; }
    struct Ranked {
        TerritoryConsortiaRanker guild;
        int rank;  // place in the ranking, from 0; equal guilds share a place
    };
    static std::vector<Ranked> SortBattleRank(std::span<const TerritoryConsortiaRanker> guilds);

    // --- Handlers of the servers' messages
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
    enum LoadStep { ReadsMap, LoadsTiles, AwaitsLineups };

    static uint32_t ownGuild();  // id of the player's guild; 0: none

    // --- ConsortiaTerritoryMgr.cpp
    // Whether a round runs. False until the map is loaded.
    bool isWarOn() const { return m_war.round >= 1 && m_war.round <= Rounds; }
    void countDownRound(float seconds);
    void readRound();  // computes the round from the time that is left
    void enterRound(int round, float secondsLeft);
    void endWar();

    // --- TerritoryMap.cpp
    // Also true while the map is in the background, and after the war.
    bool isMapLoaded() const { return m_mapState >= OnMap; }
    void clearWar();  // forgets the war's state, and ends loading
    void load(float);
    bool loadStep();                      // true: everything is loaded
    void build();                         // fills forts, flags and line-ups from the server's answers
    void giveFlag(uint32_t guildId);      // gives a guild the next colour
    void forgetOldCounts(float seconds);  // forgets old numbers of line-ups at forts

    // --- TerritoryLineups.cpp
    void updateStatus(int index);
    STATUS_TY_LINEUP statusAtFort(const TerritoryLineup& lineup) const;
    void marchOn(int index);        // sends the line-up to the next fort on its path
    void requestLineup(int index);  // requests the line-up's present state
    void CheckPets(int index);      // sends the line-up again if its heroes have other pets now
    void updateMemberLineup(const MSG_RESP_TERRITORY_UPDATE_LINEUP& m);
    void MyRequestTySyncLineup(const TerritoryLineup& lineup) const;

    // --- TerritoryWatching.cpp
    void clearWatching();
    void requestVideos();
    void requestVideosIfFew();  // also updates `m_watch.state`
    void stopRequestingVideos();
    void pollVideos(float seconds);  // requests further videos now and then
    uint16_t newestVideo() const;    // number of the last video that has arrived; 0: none
    void leaveVideo();               // moves the first video from `videos` to `lastVideo`
    void notifyWatcher(WatchNews news);
    void noteWinner(uint32_t guildId);  // called when the watched fort isn't fought over any more

    MSG_RESP_TERRITORY_TIME m_time{};
    bool m_enrolled = false;
    float m_phaseLeft = 0;  // seconds
    bool m_rankKnown = false;
    int m_ranked = 0;
    RequestLock m_timeAsked, m_enterAsked, m_watchAsked;
    std::array<RequestLock, MostLineups> m_lineupSent;  // by line-up: taken until the server has answered

    MapState m_mapState = Outside;
    LoadStep m_loadStep = ReadsMap;
    int m_loadedTiles = 0;
    int m_changes = 0;
    Stronghold m_map;  // the map stays loaded for the next war

    // --- The present war. `clearWar` resets all of it.
    struct WarState {
        int round = 0;
        float roundLeft = 0;  // seconds
        MSG_RESP_TERRITORY_ENTER enter{};
        MSG_RESP_TERRITORY_LINEUP lineups{};
        MSG_RESP_TERRITORY_LINEUP_PETINFO pets{};
        MSG_RESP_TERRITORY_RESULT result{};
        std::map<int, TerritoryFort> forts;  // by id
        std::map<uint32_t, TY_Flag> flags;   // by guild; colours are given in the order of the server's list
        std::array<STATUS_TY_LINEUP, MostLineups> status{};
        std::array<double, MostLineups> arrives{};  // when marching line-ups arrive, in ms of `Time::now`
        std::array<std::vector<uint8_t>, MostLineups> paths;
        std::array<std::vector<Place>, MostLineups> sent;  // what `m_lineupSent` waits for
        std::array<int, MostLineups> unanswered{};  // how many changes of each the server hasn't answered
        std::vector<MemberLineup> memberLineups;
        std::vector<TerritoryFortLineups> lineupCounts;  // the numbers of line-ups at forts
        float countsLeft = 0;                            // seconds until `lineupCounts` is cleared
    } m_war;

    // --- Battles to watch
    enum VideoState {
        NotWatching = 0,
        HasVideos = 1,
        AwaitsVideos = 2,
        Stopped = 3  // no further videos are requested
    };
    struct Watch {
        VideoState state = NotWatching;
        bool nextIsAwaited = false;  // the player watches an empty map until the next battle arrives
        int fort = 0;                // 0: none
        uint32_t attacker = 0, defender = 0;
        int64_t winner = NotDecided;
        std::vector<TerritoryBattleVideoEx> videos;  // the battle that is shown or comes next, and later ones
        TerritoryBattleVideoEx lastVideo{};  // the last video that was watched or skipped; `number` 0: none
        std::vector<TerritoryBattleVideoHeroAddAttr> skins;  // the heroes' bonuses from skins, for each video
        float untilPoll = 0;  // seconds until further videos are requested; 0: never
    } m_watch;
    std::map<int, int> m_missingBattles;  // by fort: how often the next battle hasn't arrived
};
