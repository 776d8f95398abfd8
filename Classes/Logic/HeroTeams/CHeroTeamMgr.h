// The player's line-ups: nine cells that up to five heroes share. The server knows one of them; for the sand
// table, team dungeons and the uncharted lands he keeps three each on this device, of which one is active.
#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "Classes/Net/HeroTeamRecords.h"
#include "Classes/Net/RequestLock.h"
#include "Classes/Platform/base/Signal.h"

class BaseFrame;
class Hero;

// Heroes by cell; 0: empty.
using HeroLineup = std::array<int32_t, 9>;
using HeroLineups = std::array<HeroLineup, 3>;

enum EType_Team {
    TeamHome = 0,  // the one that the server knows
    TeamSandTable = 1,
    TeamInDungeon = 2,
    TeamUncharted = 3,
    TeamAny = 4  // only to ask whether a hero is in one of the first three
};

// Whether the success of a request is worth a word.
enum EReqWay_UpdateTeam { LineupUnasked = 0, LineupSavedAloud = 1, LineupSavedSilently = 2 };

// What the player has prepared for the championship.
struct T_ChampionshipTeamInfo {
    int64_t userId = 0;
    int32_t version = 0;
    int32_t count = 0;
    std::array<std::array<int32_t, 4>, 6> entries{};
};
static_assert(sizeof(T_ChampionshipTeamInfo) == 112);

class CHeroTeamMgr {
public:
    static CHeroTeamMgr* Instance();

    using FriendTeam = std::vector<std::shared_ptr<Hero>>;

    // --- What the modes behind the line-ups add. Each sets its own.
    struct Modes {
        // Which championship it is: season * 1000 + ground.
        std::function<int32_t()> championshipVersion = [] { return 0; };
        std::function<void()> editChampionship;
        // Heroes of a friend at the sand table, whose line-up bytes say where they stand. Empty: he has none.
        std::function<FriendTeam(int64_t user)> friendTeam = [](int64_t) { return FriendTeam(); };
        // A line-up has gone to the uncharted lands, where it counts at once.
        std::function<void(const MSG_REQUEST_UNCHARTED_SAVE_LINEUP&)> unchartedSaved;
    } modes;
    static inline Signal<EType_Team> changed;

    // --- Questions. Line-ups count from 1; null for others.
    const HeroLineup* GetHeroTeamInfo(int team) const { return team == 1 ? &m_home : nullptr; }
    const HeroLineup* GetSandTableHomeTeam(int index) { return preset(TeamSandTable, index); }
    const HeroLineup* GetTeamDungeonTeam(int index) { return preset(TeamInDungeon, index); }
    const HeroLineup* GetUnchartedHeroTeam(int index);
    const HeroLineup* GetTeam(EType_Team kind, int index);  // of any of these three kinds
    int GetEnableHeroTeamId() const;                        // 0 without a hero in it
    int GetEnableTeamId(EType_Team kind);                   // the active one
    static bool IsTeamEmpty(const HeroLineup& team);
    bool IsUNCHomeTeamEmpty();
    bool IsHeroInTeam(EType_Team kind, const Hero& hero);
    // Whether it may go to the uncharted lands: not too many, no two of a family.
    static bool IsValid(const MSG_REQUEST_UNCHARTED_SAVE_LINEUP& request);

    // --- Changes
    void InitHeroTeam();  // from what the heroes themselves know
    void SetTeamDungeonTeam(int team);
    void SetUNCHomeTeamActive(int team);
    void UpdateTeam(EType_Team kind, const HeroLineups& teams, bool save);
    // While an earlier one waits for its answer, the newest waits too, and follows.
    void RequestUpdateHeroTeam(int team, const MSG_REQUEST_SETHEROLINEUP& request, EReqWay_UpdateTeam way);
    void RequestActiveHeroTeam(int team, EReqWay_UpdateTeam way);
    void RequestActiveUNCTeam(int team);
    void RequestUNCSaveLineup(const MSG_REQUEST_UNCHARTED_SAVE_LINEUP& request, bool toast);
    // An answer may have been lost with the link.
    void ClearReqUpdateTeamWays();
    // He is gone for good: another one may get his id.
    void ForgetHero(int32_t hero);
    void Clear();

    // The records of a line-up, before they are stamped.
    static MSG_REQUEST_SETHEROLINEUP homeRequest(const HeroLineup& team);
    static MSG_REQUEST_UNCHARTED_SAVE_LINEUP unchartedRequest(const HeroLineup& team);

    // --- Screens. The calling one comes back afterwards.
    void GotoTeamSetting(EType_Team kind, BaseFrame* screen);
    void GotoTeamSettingWithHero(EType_Team kind, uint32_t hero, BaseFrame* screen);

    // --- Championship
    void GotoHeroChampionshipEdit();
    const T_ChampionshipTeamInfo& GetHeroChampionshipEdit();
    bool IsHeroChampionshipEditEmpty() { return GetHeroChampionshipEdit().count == 0; }
    void EmptyHeroChampionshipEdit();
    void SaveHeroChampionshipEdit(const T_ChampionshipTeamInfo& team);

    // --- Answers
    void Server_RespSetHeroLineup(const MSG_RESP_SETHEROLINEUP& message);
    void Server_RespUnchartedSycnLineup(const MSG_RESP_UNCHARTED_SYNC_LINEUP& message);

private:
    struct Presets {
        bool loaded = false;
        int32_t active = 0;
        HeroLineups teams{};
    };
    struct ReqSetHeroTeam {
        EReqWay_UpdateTeam way = LineupUnasked;
        int32_t team = 0;
    };
    struct Waiting : ReqSetHeroTeam {
        MSG_REQUEST_SETHEROLINEUP request;
    };

    Presets& presets(EType_Team kind);
    const HeroLineup* preset(EType_Team kind, int index);
    void load(EType_Team kind, Presets& presets);
    void save(EType_Team kind);
    HeroLineup unchartedLineup() const;  // as the server has it
    void activateHomeTeam(int32_t team);
    void sendWaiting();

    HeroLineup m_home{};
    std::array<Presets, 4> m_presets;  // by kind
    ReqSetHeroTeam m_sent;
    // What waits follows when the answer has come, or when it may have been lost.
    RequestLock m_asked{[this] {
        if (!m_asked.isTaken()) sendWaiting();
    }};
    std::vector<Waiting> m_waiting;  // at most one
    T_ChampionshipTeamInfo m_championship;
    MSG_RESP_UNCHARTED_SYNC_LINEUP m_uncharted{};
};
