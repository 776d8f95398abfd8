// The player's place in his guild: what he may do there, and what he has done today. The guild's own record
// is the one that every owner of a map keeps.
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

// What a leader decides.
enum class ConsortiaOpt {
    MoveBuildings = 0,
    RaiseBuffs = 1,
    UpgradeBuildings = 2,
    Build = 3,
    RecruitHeroes = 4,
    PromoteHeroes = 5,
    PlaceHeroes = 6,
    BeginDefence = 7,
};

class Guild {
public:
    static constexpr int MostRenameItems = 200, RenameCosts = 10;

    static inline Signal<bool> checkInChanged;  // the player has just called; or a new day has begun
    static inline Signal<> postOver;            // the guild's call for members has come down
    static inline Signal<> applicantsChanged, settingsChanged;
    static inline Signal<const std::string&> applicantCame;  // at the club's door, by his name
    static inline Signal<> ownApplicationsChanged;           // which clubs he waits for to let him in

    static const MSG_RESP_CONSORTIAMYSELF& record();
    // The flag over the guild house follows, and whoever listens to GuildNews::onRecord.
    static void edit(const std::function<void(MSG_RESP_CONSORTIAMYSELF&)>& change);
    static bool isMember() { return record().guildId > 0; }
    static bool isLeader();
    static bool isManager();   // the leader or his vice
    static bool isReviewer();  // lets applicants in: a manager, or who has given enough
    static bool HaveConsortiaAuthority(ConsortiaOpt option);
    static bool isNightOn();  // Grumbles are on the club's hill

    bool checkedIn() const { return m_checkedIn; }            // today
    int donatedToday() const { return m_donated; }            // keepsakes
    int64_t joinWait() const { return int64_t(m_joinWait); }  // seconds until one may be joined
    int visitors() const { return isReviewer() ? m_visitors : 0; }  // who wait for the player to let them in
    bool hasAppliedTo(int32_t guildId) const { return m_asked.contains(guildId); }     // a club to let him in
    bool isAskedToVote() const { return isMember() && record().voting && !hasVoted; }  // for a leader
    int64_t postTime() const { return int64_t(m_postTime); }  // that the guild's call for members still hangs

    // Why the player can't join such a guild: a text, 0 when he can.
    static uint32_t refusal(int members, int maxMembers, int32_t neededPower);
    // Asks to be let in, or says why not. A list may be older than the guild.
    static bool join(int32_t guildId, int members, int maxMembers, int32_t neededPower,
                     bool fromPost = false);

    bool hasVoted = false;  // as far as his game has been told

    void fill(const MSG_RESP_ROLEINFO& role);
    void tick(float seconds);
    void beginDay();

    void SetConsortiaMySelf(const MSG_RESP_CONSORTIAMYSELF& guild);
    void Server_RespConsortiaChatBro(const MSG_RESP_CONSORTIACHATBRO& message);
    void Server_RespCreateConsortia(const MSG_RESP_CREATECONSORTIA& message);
    void Server_RespJoinConsortia(int32_t result, int32_t wait, bool fromPost);
    void Server_RespConsortiaAuthUser(const MSG_RESP_CONSORTIAAUTHUSER& message);
    void Server_RespConsortiaCheckIn(const MSG_RESP_CONSORTIACHECKIN& message);
    void Server_RespConsortiaRecruiMentInfo(const MSG_RESP_CONSORTIA_RECRUITMENT_INFO& message);

private:
    void leave();

    float m_joinWait = 0, m_postTime = 0;
    bool m_checkedIn = false;
    int32_t m_donated = 0, m_visitors = 0;
    std::set<int32_t> m_asked;  // clubs
    int32_t m_appliedTo = 0;    // the one that he has asked last
};

extern PerAccount<Guild> playerGuild;
