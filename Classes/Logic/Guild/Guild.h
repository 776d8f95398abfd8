// The player as a member of his guild: his rights, and what he has done today. The guild's own record is
// stored in `Player`.
#pragma once

#include <functional>
#include <set>
#include <string>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/GuildRecords.h"
#include "Classes/Platform/base/Signal.h"

struct MSG_RESP_ROLEINFO;
struct MSG_RESP_CONSORTIAAUTHUSER;
struct MSG_RESP_CONSORTIACHECKIN;
struct MSG_RESP_CONSORTIA_RECRUITMENT_INFO;
struct MSG_RESP_CREATECONSORTIA;

// Actions that only the leader may do.
enum class ConsortiaOpt {
    MoveBuildings = 0,
    RaiseBuffs = 1,
    UpgradeBuildings = 2,
    Build = 3,
    RecruitHeroes = 4,
    PromoteHeroes = 5,
    PlaceHeroes = 6,
    BeginDefence = 7,
    Count
};

// A guild that the player may want to join. If nothing is known about its members, it counts as not full.
struct GuildToJoin {
    int32_t id = 0;
    int members = 0, maxMembers = 1;
    int32_t neededPower = 0;  // battle power that applicants need

    // `Entry`: a record with these fields, from a list of guilds or of their posts.
    template <class Entry>
    static GuildToJoin of(const Entry& entry) {
        return {.id = entry.guildId,
                .members = entry.members,
                .maxMembers = entry.maxMembers,
                .neededPower = entry.neededPower};
    }
};

class Guild {
public:
    // Name plates: the most that a guild can store, and the price of another name.
    static constexpr int MostRenameItems = 200, RenameCosts = 10;
    static constexpr int32_t MostNeededPower = 300'000;  // battle power that a guild can require

    static inline Signal<bool> checkInChanged;  // true: the player has checked in; false: a new day begins
    static inline Signal<> postOver;            // the guild's call for members has ended
    static inline Signal<> applicantsChanged;   // an applicant of the guild was accepted or refused
    static inline Signal<> presentAnswered;     // the player's gift to the guild was accepted or refused
    static inline Signal<> settingsChanged;     // values on the guild's page have changed, such as its wealth
    // The guild has more applicants than the client knew of, also at login: the name of one.
    static inline Signal<const std::string&> applicantCame;
    static inline Signal<> ownApplicationsChanged;  // the guilds that the player has applied to have changed

    static const MSG_RESP_CONSORTIAMYSELF& record();
    // Changes the guild's record, and notifies the listeners of `GuildNews::onRecord`.
    static void edit(const std::function<void(MSG_RESP_CONSORTIAMYSELF&)>& change);
    static bool isMember() { return record().guildId > 0; }
    static bool isLeader();
    static bool isManager();   // the leader or a vice leader
    static bool isReviewer();  // accepts applicants: a manager, or a member who has donated enough
    static bool HaveConsortiaAuthority(ConsortiaOpt option);  // whether the player may do this
    static bool isNightOn();  // whether a night attack on the guild's domain is running

    bool checkedIn() const { return m_checkedIn; }            // whether the player has checked in today
    int donatedToday() const { return m_donated; }            // in keepsakes
    int64_t joinWait() const { return int64_t(m_joinWait); }  // seconds until the player may join a guild
    int applicantCount() const { return isReviewer() ? m_applicantCount : 0; }  // 0 if he isn't a reviewer
    bool hasAppliedTo(int32_t guildId) const { return m_applications.contains(guildId); }
    // Whether the guild votes for a leader, and the player hasn't voted yet.
    bool isAskedToVote() const { return isMember() && record().voting && !hasVoted; }
    // Seconds left for the guild's call for members; 0 before the board's first answer.
    int64_t postTime() const { return int64_t(m_postTime); }

    // Why the player can't join this guild: id of a text; 0 if nothing speaks against it. Doesn't check
    // `joinWait`.
    static uint32_t refusal(const GuildToJoin& guild);
    // Applies to a guild, or shows why the player can't, and returns false. `fromPost`: the player has found
    // its call for members.
    static bool join(const GuildToJoin& guild, bool fromPost = false);

    bool hasVoted = false;  // in the vote for a leader; false until the list of votes has arrived

    // --- Called by `PlayerHub`: at login, once a second, and when a day begins
    void fill(const MSG_RESP_ROLEINFO& role);
    void tick(float seconds);
    void beginDay();

    // --- Handlers of the servers' messages
    void SetConsortiaMySelf(const MSG_RESP_CONSORTIAMYSELF& guild);
    // News for all members, such as a new leader.
    void Server_RespConsortiaChatBro(const MSG_RESP_CONSORTIACHATBRO& message);
    void Server_RespCreateConsortia(const MSG_RESP_CREATECONSORTIA& message);
    template <class Answer>  // to an application, or to the player's answer to a guild's call for members
    void Server_RespJoinConsortia(const Answer& message);
    // The players who have applied to the guild.
    void Server_RespConsortiaAuthUser(const MSG_RESP_CONSORTIAAUTHUSER& message);
    void Server_RespConsortiaCheckIn(const MSG_RESP_CONSORTIACHECKIN& message);
    // The calls for members of all guilds: only `postTime` is read from them.
    void Server_RespConsortiaRecruiMentInfo(const MSG_RESP_CONSORTIA_RECRUITMENT_INFO& message);

private:
    void leave();

    float m_joinWait = 0, m_postTime = 0;
    bool m_checkedIn = false;
    int32_t m_donated = 0, m_applicantCount = 0;
    std::set<int32_t> m_applications;  // guilds that he has applied to since the last `SetConsortiaMySelf`
    int32_t m_appliedTo = 0;           // the guild that he has applied to last
};

extern PerAccount<Guild> playerGuild;
