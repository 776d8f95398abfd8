// The player's line-ups: heroes in nine cells. This device stores three for the sand table, three for team
// dungeons and three for the uncharted lands. One of each three is active. The server also stores the active
// ones for the sand table and the uncharted lands.
#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Classes/Logic/LocalData/LocalRecords.h"
#include "Classes/Net/HeroTeamRecords.h"
#include "Classes/Net/RequestLock.h"
#include "Classes/Platform/base/Signal.h"

class BaseFrame;
class Hero;

using HeroLineup = std::array<int32_t, LineupCells>;  // ids of heroes by cell; 0: empty
using HeroLineups = std::array<HeroLineup, 3>;

enum EType_Team {
    TeamHome = 0,  // the line-up for the sand table that the server stores
    TeamSandTable = 1,
    TeamInDungeon = 2,
    TeamUncharted = 3,
    TeamAny = 4  // only for `IsHeroInTeam`: one of the first three
};

// Whether the player is told that his line-up is in use. `LineupUnasked`: the server has sent it without a
// request.
enum EReqWay_UpdateTeam { LineupUnasked = 0, LineupSavedAloud = 1, LineupSavedSilently = 2 };

// The player's line-up for the championship.
struct T_ChampionshipTeamInfo {
    int64_t userId = 0;
    int32_t version = 0;  // the championship that it is for, as `championshipVersion`
    int32_t count = 0;
    std::array<ChampionshipFighter, 6> entries{};
};
static_assert(sizeof(T_ChampionshipTeamInfo) == 112);

class CHeroTeamMgr {
public:
    static CHeroTeamMgr* Instance();

    using FriendTeam = std::vector<std::shared_ptr<Hero>>;

    // --- Functions that the modes set
    struct Modes {
        // The current championship: season * 1000 + map.
        std::function<int32_t()> championshipVersion = [] { return 0; };
        std::function<void()> editChampionship;  // opens the editor of the championship's line-up
        // A friend's heroes for the sand table; their `lineup` contains their cells. Empty: none is known.
        std::function<FriendTeam(int64_t user)> friendTeam = [](int64_t) { return FriendTeam(); };
        // Called when a line-up for the uncharted lands was sent to the server.
        std::function<void(const MSG_REQUEST_UNCHARTED_SAVE_LINEUP&)> unchartedSaved;
    } modes;
    // Another line-up of this kind is active, or the active one has changed.
    static inline Signal<EType_Team> changed;

    // --- Look-ups. Line-ups are numbered from 1; null for other numbers
    // Returns `TeamHome`, whose only number is `HomeTeam`.
    const HeroLineup* GetHeroTeamInfo(int team) const { return team == HomeTeam ? &m_home : nullptr; }
    const HeroLineup* GetSandTableHomeTeam(int index) { return preset(TeamSandTable, index); }
    const HeroLineup* GetTeamDungeonTeam(int index) { return preset(TeamInDungeon, index); }
    const HeroLineup* GetUnchartedHeroTeam(int index);
    const HeroLineup* GetTeam(EType_Team kind, int index);  // of any kind except TeamHome
    int GetEnableHeroTeamId() const;                        // `HomeTeam`, or 0 if `TeamHome` is empty
    // Returns the number of the active line-up. If none is active, activates the first.
    int GetEnableTeamId(EType_Team kind);
    static bool IsTeamEmpty(const HeroLineup& team);
    bool IsUNCHomeTeamEmpty();  // whether the active line-up for the uncharted lands is empty
    bool IsHeroInTeam(EType_Team kind, const Hero& hero);  // false for `TeamUncharted`
    // Whether a line-up is allowed in the uncharted lands: not too many heroes, and not two of a family.
    static bool IsValid(const MSG_REQUEST_UNCHARTED_SAVE_LINEUP& request);

    // --- Changes
    void InitHeroTeam();  // fills `TeamHome` from the line-up positions that are stored with the heroes
    // Replaces the three line-ups of a kind.
    void UpdateTeam(EType_Team kind, const HeroLineups& teams, bool save);
    static constexpr bool SaveOnDevice = true, DontSave = false;  // for `save`
    // These activate a line-up only on this device.
    void SetTeamDungeonTeam(int team);
    void SetUNCHomeTeamActive(int team);
    // These send the line-up to the server, too.
    void RequestActiveHeroTeam(int team, EReqWay_UpdateTeam way);  // for the sand table
    void RequestActiveUNCTeam(int team);
    // Sends line-up `team` for the sand table, which is active after the answer. If an earlier request still
    // waits for its answer, the newest line-up is sent after it.
    void RequestUpdateHeroTeam(int team, const MSG_REQUEST_SETHEROLINEUP& request, EReqWay_UpdateTeam way);
    void RequestUNCSaveLineup(const MSG_REQUEST_UNCHARTED_SAVE_LINEUP& request, EReqWay_UpdateTeam way);
    // Stops waiting for an answer, which may have been lost with the connection.
    void ClearReqUpdateTeamWays();
    // Removes a hero from all line-ups, also the saved ones, since another hero may get his id.
    void ForgetHero(int32_t hero);
    void Clear();

    // Return the requests for saving a line-up, without sequence number and user.
    static MSG_REQUEST_SETHEROLINEUP homeRequest(const HeroLineup& team);
    static MSG_REQUEST_UNCHARTED_SAVE_LINEUP unchartedRequest(const HeroLineup& team);

    // --- Screens, in Classes/UI/HeroTeams/HeroTeamFrame.cpp. `screen` opens again afterwards, except from
    // the line-ups for the uncharted lands
    void GotoTeamSetting(EType_Team kind, BaseFrame* screen);
    // Opens the first line-up that has this hero. Only for `TeamSandTable`; otherwise does nothing.
    void GotoTeamSettingWithHero(EType_Team kind, uint32_t hero, BaseFrame* screen);

    // --- Championship
    void GotoHeroChampionshipEdit();
    const T_ChampionshipTeamInfo& GetHeroChampionshipEdit();
    bool IsHeroChampionshipEditEmpty() { return GetHeroChampionshipEdit().count == 0; }
    void EmptyHeroChampionshipEdit();
    void SaveHeroChampionshipEdit(const T_ChampionshipTeamInfo& team);

    // --- Messages of the server
    void Server_RespSetHeroLineup(const MSG_RESP_SETHEROLINEUP& message);
    void Server_RespUnchartedSycnLineup(const MSG_RESP_UNCHARTED_SYNC_LINEUP& message);

private:
    // The line-ups of a kind that this device stores.
    struct Presets {
        bool loaded = false;
        int32_t active = 0;  // number of the active line-up, from 1; 0: none
        HeroLineups teams{};
    };
    struct ReqSetHeroTeam {
        EReqWay_UpdateTeam way = LineupUnasked;
        int32_t team = 0;  // its number in the presets for the sand table
    };
    struct Waiting : ReqSetHeroTeam {
        MSG_REQUEST_SETHEROLINEUP request;
    };

    Presets& presets(EType_Team kind);  // loads them first, if necessary
    const HeroLineup* preset(EType_Team kind, int index);
    void load(EType_Team kind, Presets& presets);
    void savePresets(EType_Team kind);
    HeroLineup unchartedLineup() const;  // as the server has sent it
    void setHome(const MSG_RESP_SETHEROLINEUP& message);
    void activateHomeTeam(int32_t team);  // copies `TeamHome` to this preset for the sand table
    void sendWaiting();

    HeroLineup m_home{};                     // `TeamHome`
    std::array<Presets, TeamAny> m_presets;  // by kind; those of `TeamHome` aren't used
    ReqSetHeroTeam m_sent;                   // the last request, until its answer arrives
    // When the answer has arrived, or may have been lost, the waiting line-up is sent.
    RequestLock m_asked{[this] {
        if (!m_asked.isTaken()) sendWaiting();
    }};
    std::optional<Waiting> m_waiting;  // the line-up that is sent next
    T_ChampionshipTeamInfo m_championship;
    MSG_RESP_UNCHARTED_SYNC_LINEUP m_uncharted{};
};
