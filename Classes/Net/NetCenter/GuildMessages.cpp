#include "Classes/Net/NetCenter/GuildMessages.h"

#include "Classes/Net/NetCenter/ChatMessages.h"
#include "Classes/Net/NetMessage.h"
#include "Classes/Platform/base/NetHooks.h"

namespace {

MSG_REQUEST_CONSORTIAPAGE pageRequest(Number<MSG_REQUEST_CONSORTIAPAGE> id, int32_t page) {
    auto m = request<MSG_REQUEST_CONSORTIAPAGE>(id);
    m.page = page;
    return m;
}

GuildUserRequest memberRequest(uint16_t id, int64_t userId) {
    auto m = request<GuildUserRequest>(id);
    m.userId = userId;
    return m;
}

MSG_REQUEST_CONSORTIAMYSELF ownRequest(uint16_t id) {
    auto m = request<MSG_REQUEST_CONSORTIAMYSELF>(id);
    m.userId = me();
    return m;
}

}  // namespace

void RequestConsortiaVoteInfo(int32_t page) { send(pageRequest(2275, page)); }
void RequestConsortiaAuthUser(int32_t page) { send(pageRequest(2290, page)); }
void RequestConsortiaDelMember(int64_t userId) { sendOnce(memberRequest(2214, userId)); }
void RequestConsortiaGiven(int64_t userId) { sendOnce(memberRequest(2221, userId), {.answer = 2257}); }
void RequestConsortiaVote(int64_t candidate) { sendAnyway(memberRequest(2277, candidate)); }
void RequestConsortiaMySelf() { send(ownRequest(2206)); }
void RequestConsortiaCheckIn() { sendOnce(ownRequest(2309)); }

void RequestConsortiaProclaim(int32_t guildId) {
    auto m = request<MSG_REQUEST_CONSORTIA>(2202);
    m.guildId = guildId;
    send(m);
}

bool RequestConsortiaPresent(GuildPresent kind, int32_t amount) {
    auto m = request<MSG_REQUEST_CONSORTIAPRESENT>();
    m.kind = kind;
    m.amount = amount;
    return sendOnce(m);
}

void RequestCreateConsortia(const std::string& name, const std::string& notice, uint8_t banner,
                            int32_t neededPower) {
    auto m = request<MSG_REQUEST_CREATECONSORTIA>();
    setText(m.name, name);
    setText(m.notice, notice);
    m.neededPower = neededPower;
    m.banner = banner;
    sendOnce(m);
}

void RequestConsortiaMember(int32_t guildId, int32_t page, MSG_REQUEST_CONSORTIAMEMBER::Asker asker) {
    auto m = request<MSG_REQUEST_CONSORTIAMEMBER>();
    m.page = page;
    m.guildId = guildId;
    m.asker = asker;
    send(m);
}

void RequestEditConsortia(int32_t neededPower, uint8_t banner, const std::string& notice) {
    auto m = request<MSG_REQUEST_EDITCONSORTIA>();
    m.neededPower = neededPower;
    m.banner = banner;
    setText(m.notice, notice);
    sendOnce(m);
}

void RequestConsortiaSetJob(int64_t userId, GuildJob job) {
    auto m = request<MSG_REQUEST_CONSORTIASETJOB>();
    m.userId = userId;
    m.job = job;
    m.none = job == JobNone;
    sendOnce(m);
}

void RequestJoinConsortia(int32_t guildId, bool fromPost) {
    auto m = request<MSG_REQUEST_JOINCONSORTIA>();
    m.guildId = guildId;
    m.fromPost = fromPost;
    sendOnce(m, {.answer = 2376});
}

void RequestRankConsortia(int32_t page, MSG_REQUEST_RANKCONSORTIA::Kind kind, const std::string& name) {
    auto m = request<MSG_REQUEST_RANKCONSORTIA>();
    m.kind = kind;
    m.page = page;
    setText(m.name, name);
    send(m);
}

void RequestConsortiaInvitePlayer(int64_t userId) {
    auto m = request<GuildUserRequest>(2254);
    m.invited = userId;
    m.userId = me();  // in this message, the player who invites
    sendOnce(m);
}

void RequestDealConsortiaAuthUser(int64_t userId, bool accept) {
    auto m = request<MSG_REQUEST_DEALCONSORTIAAUTHUSER>();
    m.userId = userId;
    m.accept = accept;
    sendOnce(m);
}

void RequestDealConsortiaInvite(int32_t guildId, bool accept) {
    auto m = request<MSG_REQUEST_DEALCONSORTIAINVITE>();
    m.refuse = !accept;
    m.userId = me();
    m.guildId = guildId;
    sendAnyway(m);
}

void RequestEditConsortiaName(const std::string& name) {
    auto m = request<MSG_REQUEST_EDITCONSORTIANAME>();
    setText(m.name, name);
    sendOnce(m);
}

void RequestConsortiaRecruiMentPublish(int32_t wealth, int32_t neededPower, bool unchecked) {
    auto m = request<MSG_REQUEST_CONSORTIARECRUITMENTPUBLISH>();
    m.userId = me();
    m.guildId = myGuild();
    m.wealth = wealth;
    m.neededPower = neededPower;
    m.unchecked = unchecked;
    sendOnce(m);
}

void RequestConsortiaRecruiMentInfo(int32_t page) {
    auto m = request<MSG_REQUEST_CONSORTIARECRUITMENTINFO>();
    m.userId = me();
    m.guildId = myGuild();
    m.page = page;
    send(m);
}

void RequestConsortiaInfo(int32_t guildId) {
    auto m = request<MSG_REQUEST_CONSORTIA>(2374);
    m.userId = me();
    m.guildId = guildId;
    send(m);
}

void RequestInvite(int32_t guildId, const std::string& words) {
    auto m = request<MSG_REQUEST_SOCIAL_CHAT>(1121);
    m.guild = guildId;
    m.channel = MSG_REQUEST_SOCIAL_CHAT::GuildSeeksMembers;
    setText(m.text, words);
    send(m);
}
