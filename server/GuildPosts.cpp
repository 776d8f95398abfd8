// The board on which guilds call for members.
#include <algorithm>
#include <functional>

#include "Classes/Data/StaticDB.h"
#include "server/Feature.h"
#include "server/GuildOffice.h"

namespace sample {

namespace {

void sendPosts(Account& me, const MSG_REQUEST_CONSORTIARECRUITMENTINFO& request) {  // message 2372
    MSG_RESP_CONSORTIA_RECRUITMENT_INFO m{};
    std::vector<Club*> all;  // guilds whose calls are on the board, the most expensive call first
    for (Club& club : clubs(me.world).all)
        if (now() < club.postEnds) all.push_back(&club);
    std::ranges::stable_sort(all, std::greater{}, &Club::postCost);
    m.total = int32_t(all.size());
    m.page = std::max(request.page, 0);
    if (const Club* mine = clubOf(me); mine && now() < mine->postEnds) {
        m.seconds = secondsUntil(mine->postEnds);
        m.spent = mine->postCost;
        m.unchecked = mine->postUnchecked;
    }
    for (const Club* club : pageOf(all, size_t(m.page))) {
        GuildPost& post = m.posts[m.count++];
        post.guildId = club->id;
        post.neededPower = club->neededPower;
        setText(post.name, club->name);
        post.spent = club->postCost;
        post.members = uint8_t(club->members.size());
        post.maxMembers = uint8_t(club->limit());
        post.banner = club->banner;
    }
    me.send(m);
}

using Publication = MSG_RESP_CONSORTIA_RECRUITMENT_PUBLISH;

// Returns `Published` if the player may publish a call for which his guild pays `cost`. A cost below the
// least allowed one counts as `TooPoor`, too.
Publication::Result checkPost(Account& me, int32_t cost) {
    Club* club = clubOf(me);
    if (!club || club->leader()->userId != me.userId) return Publication::NotAllowed;
    const bool isPossible = cost >= tables().guildCosts().AdvConsumption && cost <= club->wealth;
    return isPossible ? Publication::Published : Publication::TooPoor;
}

void publish(Account& me, const MSG_REQUEST_CONSORTIARECRUITMENTPUBLISH& request) {  // message 2370
    Publication m{};
    m.result = checkPost(me, request.wealth);
    if (m.result != m.Published) return me.send(m);
    Club& club = *clubOf(me);
    club.wealth -= request.wealth;
    club.postCost = request.wealth;
    club.postUnchecked = request.unchecked;
    club.postEnds = now() + ms(Day);
    club.applicantsDue = now() + seconds(Minute);
    MSG_RESP_CONSORTIACHATBRO news{};
    news.kind = news.WealthChanged;
    tellClub(me.world, club, news);
    me.send(m);
}

}  // namespace

void InstallGuildPosts() {
    on(publish);
    on(sendPosts);
}

}  // namespace sample
