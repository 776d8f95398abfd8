// The chat of each guild, with the guild's news.
#include <algorithm>
#include <map>
#include <vector>

#include "Classes/Net/NetCenter/TerritoryMessages.h"
#include "engine/base/FormatText.h"
#include "server/Chat.h"
#include "server/Feature.h"
#include "server/GameTexts.h"
#include "server/Guild.h"

namespace sample {

namespace {

using News = MSG_RESP_CONSORTIACHATBRO;

// The last lines of each guild. When a member opens the chat, he is sent what he missed within a day.
struct ClubTalk {  // in World::sharedData()
    struct Entry {
        int64_t number = 0;
        double said = 0;
        Chat line{};
        SOCIAL_HEROINFO hero{};  // shown with the line, if any
    };
    std::map<int32_t, std::vector<Entry>> byClub;
    int64_t last = 0;
    auto fields() { return std::tie(byClub, last); }
};

// The kinds of news that are stored as lines of the chat.
struct ToldNews {
    int kind;                // a News::Kind or TerritoryNews
    uint32_t text;           // text id; `FortTaken` and `FortLost`: the first of three, for the smallest fort
    bool needsName = false;  // without a name they are only new values for the client
};
constexpr uint32_t TextWon = 992764, TextPlace = 992765;
constexpr ToldNews toldNews[] = {{.kind = News::Joined, .text = 36042, .needsName = true},
                                 {.kind = News::Left, .text = 36043, .needsName = true},
                                 {.kind = News::Donated, .text = 36131, .needsName = true},
                                 {.kind = News::NewLeader, .text = 36045, .needsName = true},
                                 {.kind = News::BossOpened, .text = 36183},
                                 {.kind = News::BossOver, .text = 992544, .needsName = true},
                                 {.kind = News::DefendValues, .text = 991931, .needsName = true},
                                 {.kind = FortTaken, .text = 992775},
                                 {.kind = FortLost, .text = 992778},
                                 {.kind = WarOver, .text = 992763},
                                 {.kind = WarPlace, .text = TextPlace}};
const ToldNews* toldAs(int kind) {
    const auto* told = std::ranges::find(toldNews, kind, &ToldNews::kind);
    return told == std::end(toldNews) ? nullptr : told;
}

// Makes a line for the client out of a guild's news, which are stored as lines without a sender: `text` is
// the kind, `name` the player, `target` the amount.
MSG_RESP_CONSORTIA_CHATINFO lineOf(const Chat& news, uint32_t language) {
    constexpr uint32_t title = 36139;
    const int kind = numberIn(news.text), amount = int(news.target);
    std::string words;
    if (kind == WarPlace) {
        const int place = amount + 1;
        words = engine::formatText(gameText(language, place == 1 ? TextWon : TextPlace), place);
    } else if (const ToldNews* told = toldAs(kind)) {
        const bool isAboutFort = kind == FortTaken || kind == FortLost;
        const uint32_t textId = told->text + (isAboutFort ? uint32_t(std::clamp(amount, 0, 2)) : 0);
        words = engine::formatText(gameText(language, textId), translationOf(text(news.name)), amount);
    }
    MSG_RESP_CONSORTIA_CHATINFO line{};
    ::setText(line.name, gameText(language, title));
    ::setText(line.text, words);
    return line;
}

void keepLine(World& world, const Club& club, const ClubTalk::Entry& line) {
    auto& entries = world.sharedData().get<ClubTalk>().byClub[club.id];
    entries.push_back(line);
    if (entries.size() > KeptLines) entries.erase(entries.begin());
}

std::vector<Account*> reachableMembers(World& world, const Club& club) {
    std::vector<Account*> reachable;
    for (const ClubMember& member : club.members)
        if (Account* account = world.find(member.userId); account && account->isReachable())
            reachable.push_back(account);
    return reachable;
}

}  // namespace

void sendGuildLines(Account& member, const Club& club) {
    int64_t& heard = member.get<Talks>().heardInClub;
    const LanguageScope language(member.language);
    for (const ClubTalk::Entry& entry : member.world.sharedData().get<ClubTalk>().byClub[club.id]) {
        if (entry.number <= heard || now() >= entry.said + ms(Day)) continue;
        heard = entry.number;
        if (!entry.line.sender) {
            member.send(lineOf(entry.line, member.language));
            continue;
        }
        showHero(member, uint16_t(numberIn(entry.line.text)), MSG_RESP_SOCIAL_CHAT_HEROINFO::ToGuild,
                 entry.line.sender, entry.hero);
        member.send(translatedRecord(entry.line));
    }
}

void tellClubTalk(World& world, const Club& club, const Chat& line, const SOCIAL_HEROINFO& hero) {
    const int64_t number = ++world.sharedData().get<ClubTalk>().last;
    keepLine(world, club, {.number = number, .said = now(), .line = line, .hero = hero});
    for (Account* member : reachableMembers(world, club)) sendGuildLines(*member, club);
}

void sayInClub(Account& me, const Chat& m) {
    const Club* club = clubOf(me);
    if (!club) return;
    tellClubTalk(me.world, *club, m, heroIn(me, m));
    // Each time it is another member's turn; only simulated members reply.
    const auto& members = club->members;
    const int64_t next = members[me.get<Talks>().spoken++ % members.size()].userId;
    if (isSimulated(next))
        me.get<Talks>().replies.push_back(
            {.userId = next, .channel = Chat::OwnGuild, .when = now() + seconds(3)});
}

void storeNews(World& world, const Club& club, const News& news) {
    const ToldNews* told = toldAs(news.kind);
    if (!told || (told->needsName && !news.name[0])) return;
    Chat line{.target = news.amount, .guild = club.id, .channel = Chat::OwnGuild};
    ::setText(line.name, text(news.kind == news.NewLeader ? news.secondName : news.name));
    ::setText(line.text, std::to_string(int(news.kind)));
    const int64_t number = ++world.sharedData().get<ClubTalk>().last;
    const std::vector<Account*> readers = reachableMembers(world, club);
    // Clients that are online show most news by themselves.
    const bool shownByClient =
        news.kind != News::BossOver && news.kind != News::DefendValues && news.kind < News::KindCount;
    for (Account* member : readers) {
        sendGuildLines(*member, club);  // sends the lines before the new one
        if (shownByClient) member->get<Talks>().heardInClub = number;
    }
    keepLine(world, club, {.number = number, .said = now(), .line = line});
    if (!shownByClient)
        for (Account* member : readers) sendGuildLines(*member, club);
}

void InstallGuildChat() { deleteWithGuild(&ClubTalk::byClub); }

}  // namespace sample
