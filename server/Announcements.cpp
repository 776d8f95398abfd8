// The announcements of the game's maker: short notes, longer news with buttons, and a text that runs across
// the screen.
#include <string>
#include <string_view>
#include <tuple>

#include "Classes/Net/NetCenter/ChatMessages.h"
#include "engine/base/Time.h"
#include "server/Feature.h"
#include "server/Festivals.h"
#include "server/Pages.h"

namespace sample {

std::string fairBulletin;

namespace {

// The notes open by themselves only once, since they are the same at each fair. They stay closed during the
// first fair, when there is enough else to see.
struct Told {
    static constexpr int64_t Everything = -1;
    int64_t fair = 0;  // number of the fair during which they stayed closed; `Everything`: they have opened
    auto fields() { return std::tie(fair); }
};

std::string notes(World& world, Query&) {
    constexpr int32_t fairLasts = 3 * Day;
    const int64_t fair = engine::Time::calendar() / fairLasts;
    int64_t& last = world.sharedData().get<Told>().fair;
    const bool isNew = last > 0 && last != fair;
    if (last != Told::Everything) last = isNew ? Told::Everything : fair;
    std::string page =
        translatedPage(R"(<Events><Feed><isOpen>1</isOpen><timezone>0</timezone><ActivityReport>
        <array><TaskID>1</TaskID><ImageIcon>1</ImageIcon><SmallIcon>1</SmallIcon><Name>Sparks for Tea</Name>
            <Time>All week</Time><Comment>Whoever buys sparks this week gets something on top. In strong towns, the red sack at the edge of the screen shows what.</Comment>
            <RewardComment>Hourglasses and surprise parcels</RewardComment></array>
        <array><TaskID>0</TaskID><ImageIcon>2</ImageIcon><SmallIcon>0</SmallIcon><Name>The Apple Fair</Name>
            <Time>For three days</Time><Comment>While the Fair Tent stands at the edge of your hill, won battles bring tokens for it.</Comment>
            <RewardComment>Parcels, hourglasses, talent tea</RewardComment></array>
        </ActivityReport></Feed></Events>)");
    constexpr std::string_view opens = "<isOpen>1", staysClosed = "<isOpen>0";
    if (!isNew) page.replace(page.find(opens), opens.size(), staysClosed);
    return page;
}

// Classes/Data/Feeds.h explains the fields. Pictures are written as kind:id:amount.
std::string news(World&, Query&) {
    return translatedPage(R"(<Events><Feed><Timezone>0</Timezone><ActivityReport><array>
        <Name>A Bell for Everybody</Name><ImageIcon>3</ImageIcon><SmallIcon>2</SmallIcon><ActivityDetail>
            <array><Type>1</Type><DetailContent>The Calling Bell has been polished, and it rings further than ever. Whoever comes this week brings a little something along:</DetailContent></array>
            <array><Type>2</Type><DetailContent>7:280:1,7:51:3,7:17:5</DetailContent></array></ActivityDetail>
        <ActivityButton><array><ButtonType>3</ButtonType><ButtonNameId>0</ButtonNameId><ButtonName>Ring it</ButtonName></array>
            <array><ButtonType>5</ButtonType><ButtonNameId>0</ButtonNameId><ButtonName>Fog Road</ButtonName></array></ActivityButton>
        </array></ActivityReport></Feed></Events>)");
}

}  // namespace

void sendBulletin(Account& me, uint32_t number, std::string_view english) {
    MSG_ZDOP_DO_SEND_NOTICE_REQ m{};
    m.notice.end = UINT32_MAX;
    m.notice.id = number;
    m.notice.playsLeft = 1;
    setText(m.notice.text, english);
    me.send(m);
}

void InstallAnnouncements() {
    atLogin([](Account& me) {
        constexpr uint32_t number = 1;
        // The text is about the Apple Fair.
        if (!fairBulletin.empty() && isAppleFair(me)) sendBulletin(me, number, fairBulletin);
    });
    // A client that is set to its test servers requests the second page of each pair.
    for (const char* page : {"/events", "/appconf/4071183305/event_config_test"}) onPage(page, notes);
    for (const char* page : {"/events-ex", "/appconf/4071183305/promotion_event_config_test"})
        onPage(page, news);
}

}  // namespace sample
