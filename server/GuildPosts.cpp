// The board on which guilds call for members.
#include <algorithm>

#include "Classes/Data/StaticDB.h"
#include "server/Feature.h"
#include "server/GuildOffice.h"

namespace sample {

namespace {

void sendPosts(Account& me, const MSG_REQUEST_CONSORTIARECRUITMENTINFO& request) {  // message 2372
    MSG_RESP_CONSORTIA_RECRUITMENT_INFO m{};
    std::vector<Club*> all;
    for (Club& club : clubs(me.world).all)
        if (now() < club.postEnds) all.push_back(&club);
    std::stable_sort(all.begin(), all.end(), [](Club* a, Club* b) { return a->postCost > b->postCost; });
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

void publish(Account& me, const MSG_REQUEST_CONSORTIARECRUITMENTPUBLISH& request) {  // message 2370
    MSG_RESP_CONSORTIA_RECRUITMENT_PUBLISH m{};
    Club* club = clubOf(me);
    const bool leads = club && club->leader()->userId == me.userId;
    m.result = !leads                                                  ? m.NotAllowed
               : request.wealth < tables().guildCosts().AdvConsumption ? m.TooPoor
               : request.wealth > club->wealth                         ? m.TooPoor
                                                                       : m.Published;
    if (m.result == m.Published) {
        club->wealth -= request.wealth;
        club->postCost = request.wealth;
        club->postUnchecked = request.unchecked;
        club->postEnds = now() + ms(Day);
        club->applicantsDue = now() + seconds(Minute);
        MSG_RESP_CONSORTIACHATBRO news{};
        news.kind = news.WealthChanged;
        tellClub(me.world, *club, news);
    }
    me.send(m);
}

}  // namespace

void InstallGuildPosts() {
    on(publish);
    on(sendPosts);
}

}  // namespace sample
