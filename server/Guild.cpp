// Finding, founding and changing guilds. The server checks requests itself, whatever the client has allowed.
#include <algorithm>
#include <cstring>
#include <functional>

#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "server/Costs.h"
#include "server/Feature.h"
#include "server/GuildDomain.h"
#include "server/GuildOffice.h"
#include "server/Purse.h"

namespace sample {

namespace {

using News = MSG_RESP_CONSORTIACHATBRO;

std::vector<Club*> strongestFirst(World& world) {
    std::vector<Club*> all;
    for (Club& club : clubs(world).all) all.push_back(&club);
    std::stable_sort(all.begin(), all.end(),
                     [&](Club* a, Club* b) { return a->battlePower(world) > b->battlePower(world); });
    return all;
}

std::vector<Club*> richestFirst(World& world) {
    std::vector<Club*> all = strongestFirst(world);
    std::stable_sort(all.begin(), all.end(), [](Club* a, Club* b) { return a->wealth > b->wealth; });
    return all;
}

int32_t placeAmong(const std::vector<Club*>& all, const Club& club) {
    return int32_t(std::find(all.begin(), all.end(), &club) - all.begin()) + 1;
}

int32_t rankOf(World& world, const Club& club) { return placeAmong(strongestFirst(world), club); }

// --- What players see of a guild

// Removes the guilds that are full or require more battle power than the player has, unless no other is left.
void keepOpenOnes(Account& me, std::vector<Club*>& all) {
    const auto isOpen = [&](const Club* club) {
        return !club->isFull() && int64_t(powerOf(me.world, me.userId)) >= club->neededPower;
    };
    if (std::ranges::any_of(all, isOpen)) std::erase_if(all, std::not_fn(isOpen));
}

void sendList(Account& me, const MSG_REQUEST_RANKCONSORTIA& request) {  // message 2241
    std::vector<Club*> all =
        request.kind == request.ByWealth ? richestFirst(me.world) : strongestFirst(me.world);
    const std::string part = text(request.name);
    if (request.kind == request.ByName)
        std::erase_if(all, [&](Club* c) {
            return !strcasestr(std::string(translationOf(c->name)).c_str(), part.c_str());
        });
    if (request.kind == request.List || request.kind == request.PartnerList) keepOpenOnes(me, all);
    MSG_RESP_RANKCONSORTIA m{};
    MSG_RESP_RANKCONSORTIA_EX seasons{};
    m.kind = request.kind;
    m.page = std::max(request.page, 0);
    m.total = int32_t(all.size());
    seasons.kind = uint8_t(request.kind);
    for (const Club* club : pageOf(all, size_t(m.page))) {
        m.guilds[m.count++] = summaryOf(me.world, *club);
        seasons.guilds[seasons.count++] = {.guildId = club->id, .season = club->season};
    }
    me.send(m);
    me.send(seasons);
}

void sendNotice(Account& me, const MSG_REQUEST_CONSORTIA& request) {  // message 2202
    const Club* club = clubs(me.world).find(request.guildId);
    if (!club) return;
    MSG_RESP_CONSORTIAPROCLAIM m{};
    m.guildId = club->id;
    setText(m.notice, club->notice);
    me.send(m);
}

// --- Founding and changing

bool isTaken(World& world, const std::string& name) {
    const auto& all = clubs(world).all;
    return std::any_of(all.begin(), all.end(), [&](const Club& c) { return isCalled(c.name, name); });
}

// Takes the price, if the player may found this guild.
MSG_RESP_CREATECONSORTIA::Result payForGuild(Account& me, const std::string& name, uint8_t banner) {
    using Answer = MSG_RESP_CREATECONSORTIA;
    if (clubOf(me)) return Answer::InGuild;
    if (isBlank(name) || !tables().GetCorpsBannerInfo(banner)) return Answer::BadName;
    if (isTaken(me.world, name)) return Answer::NameTaken;
    const Goods price[] = {{.type = CostMoney, .amount = tables().guildCosts().CreateMoney},
                           {.type = CostCredits, .amount = tables().bannerPrice(banner)}};
    return payAll(me, price) ? Answer::Founded : Answer::TooPoor;
}

void found(Account& me, const MSG_REQUEST_CREATECONSORTIA& request) {  // message 2204
    MSG_RESP_CREATECONSORTIA m{};
    const std::string name = typed(request.name);
    m.result = payForGuild(me, name, request.banner);
    if (m.result != m.Founded) return me.send(m);

    Clubs& guilds = clubs(me.world);
    Club club;
    club.id = ++guilds.lastId;
    club.name = name;
    club.notice = typed(request.notice);
    club.banner = request.banner;
    club.neededPower = std::clamp(request.neededPower, 0, ::Guild::MostNeededPower);
    club.asksFirst = true;
    club.wealth = 20'000;  // for its first buildings
    club.members.push_back({.userId = me.userId, .job = JobLeader});
    club.applicantsDue = now() + seconds(Minute);
    guilds.all.push_back(club);
    markFoughtBosses(me, club);
    m.guildId = club.id;
    setText(m.name, club.name);
    setText(m.notice, club.notice);
    m.neededPower = club.neededPower;
    m.banner = club.banner;
    m.rank = rankOf(me.world, guilds.all.back());
    m.rankingPlace = placeAmong(richestFirst(me.world), guilds.all.back());
    me.send(m);
    sendOwn(me);
}

void edit(Account& me, const MSG_REQUEST_EDITCONSORTIA& request) {  // message 2210
    using Result = GuildResult::Edit;
    const auto respond = [&](int32_t result) { me.send(GuildResult{{2211}, result}); };
    Club* club = clubOf(me);
    if (!club || !isManager(club->find(me.userId)) || !tables().GetCorpsBannerInfo(request.banner))
        return respond(Result::NotAllowed);
    if (!pay(me, Sparks, tables().bannerPrice(request.banner, club->banner))) return respond(Result::TooPoor);
    club->neededPower = std::clamp(request.neededPower, 0, ::Guild::MostNeededPower);
    club->banner = request.banner;
    club->notice = typed(request.notice);
    News news{};
    news.kind = News::Edited;
    news.userId = me.userId;
    news.neededPower = club->neededPower;
    news.banner = club->banner;
    ::setText(news.notice, club->notice);
    tellClub(me.world, *club, news);
    respond(Result::Done);
}

void rename(Account& me, const MSG_REQUEST_EDITCONSORTIANAME& request) {  // message 2307
    using Result = GuildResult::Rename;
    const auto respond = [&](int32_t result) { me.send(GuildResult{{2308}, result}); };
    Club* club = clubOf(me);
    const std::string name = typed(request.name);
    if (!club || !isManager(club->find(me.userId)) || isBlank(name)) return respond(Result::BadName);
    if (isTaken(me.world, name)) return respond(Result::NameTaken);
    if (club->renameItems < ::Guild::RenameCosts) return respond(Result::TooFewPlates);
    club->renameItems -= ::Guild::RenameCosts;
    club->name = name;
    News news{};
    news.kind = News::Renamed;
    news.userId = me.userId;
    ::setText(news.name, name);
    news.renameItems = club->renameItems;
    tellClub(me.world, *club, news);
    respond(Result::Done);
}

}  // namespace

Clubs& clubs(World& world) { return world.sharedData().get<Clubs>(); }

uint32_t powerOf(World& world, int64_t userId) {
    Account* account = world.find(userId);
    return account ? account->get<Profile>().battlePower() : 0;
}

std::string nameOf(World& world, int64_t userId) {
    Account* account = world.find(userId);
    return account ? account->get<Profile>().name : "";
}

bool isManager(const ClubMember* member) {
    return member && (member->job == JobLeader || member->job == JobVice);
}

bool isReviewer(const ClubMember* member) {
    if (!member) return false;
    if (isManager(member)) return true;
    // Other members have a title for what they have contributed. Higher titles make them reviewers.
    const T_ConsortiaJob* title = tables().GetConsortiaJob(member->contribution);
    return title && title->ID == JobReviewer;
}

MSG_RESP_RANKCONSORTIA_TEMP summaryOf(World& world, const Club& club) {
    MSG_RESP_RANKCONSORTIA_TEMP m{};
    setText(m.name, club.name);
    m.guildId = club.id;
    m.rank = rankOf(world, club);
    m.wealth = club.wealth;
    m.battlePower = int32_t(club.battlePower(world));
    m.neededPower = club.neededPower;
    m.members = uint8_t(club.members.size());
    m.maxMembers = uint8_t(club.limit());
    m.banner = club.banner;
    return m;
}

void sendInfo(Account& me, const Club& club) {  // message 2375
    MSG_RESP_CONSORTIA_INFO m{};
    m.guild = summaryOf(me.world, club);
    m.season = club.season;
    me.send(m);
}

// The guild's battle power that a member was last sent.
struct PowerKnown {
    int64_t power = 0;
};

void sendOwn(Account& me) {  // message 2207
    MSG_RESP_CONSORTIAMYSELF m{};
    m.userId = me.userId;
    Club* club = clubOf(me);
    if (!club) {
        m.guildId = NoGuild;
        m.leaderId = secondsUntil(ClubDay::of(me).mayJoin);  // here: seconds until he may join a guild
        return me.send(m);
    }
    const ClubMember& mine = *club->find(me.userId);
    m.guildId = club->id;
    m.leaderId = club->leader()->userId;
    m.battlePower = club->battlePower(me.world);
    me.get<PowerKnown>().power = m.battlePower;
    setText(m.name, club->name);
    setText(m.notice, club->notice);
    setText(m.leaderName, nameOf(me.world, m.leaderId));
    m.rank = rankOf(me.world, *club);
    m.rankingPlace = placeAmong(richestFirst(me.world), *club);
    m.wealth = club->wealth;
    m.neededPower = club->neededPower;
    m.members = uint16_t(club->members.size());
    m.maxMembers = uint16_t(club->limit());
    m.banner = club->banner;
    m.level = club->level;
    m.job = mine.job;
    m.voting = now() < club->voteEnds;
    m.bossOpen = hasBoss(me.world, *club);
    m.contribution = mine.contribution;
    m.renameItems = club->renameItems;
    m.boss = club->season.boss;
    m.battleScore = club->season.battleScore;
    m.territoryScore = club->season.territoryScore;
    m.territoryRank = club->season.territoryRank;
    m.battleRank = club->season.battleRank;
    m.flameRank = club->season.flameRank;
    showNights(me, *club, m);
    for (uint8_t buff : raisedBuffs(me.world, *club))
        if (m.buffCount < std::size(m.buffs)) m.buffs[m.buffCount++] = buff;
    me.send(m);
}

// Sends members their guild's values again: who joins or leaves changes its battle power and its ranks.
void tellRecord(World& world, const Club& club) {
    for (Account* player : world.players()) {
        const LanguageScope him(player->language);
        if (clubOf(*player) == &club) sendOwn(*player);
    }
}

Club* clubOf(Account& me) { return clubs(me.world).of(me.userId); }

News newsAbout(World& world, int64_t userId, News::Kind kind) {
    News news{};
    news.kind = kind;
    news.userId = userId;
    ::setText(news.name, nameOf(world, userId));
    return news;
}

void tellClub(World& world, const Club& club, MSG_RESP_CONSORTIACHATBRO news,
              const std::function<void(Account&, MSG_RESP_CONSORTIACHATBRO&)>& fill) {
    storeNews(world, club, news);
    news.guildId = club.id;
    news.wealth = club.wealth;
    news.level = club.level;
    news.banner = club.banner;
    for (const ClubMember& member : club.members)
        if (Account* account = world.find(member.userId)) {
            const LanguageScope him(account->language);
            News his = translatedRecord(news);
            if (fill) fill(*account, his);
            account->send(his);
        }
}

void InstallGuild() {
    on(2202, sendNotice);
    on(found);
    on(
        2206, +[](Account& me) {
            finishNight(me);  // the game requests the record when the player comes back from a night's fight
            sendOwn(me);
        });
    on(edit);
    on(sendList);
    on(rename);
    on(
        2374, +[](Account& me, const MSG_REQUEST_CONSORTIA& request) {
            if (const Club* club = clubs(me.world).find(request.guildId)) sendInfo(me, *club);
        });
    atLogin(sendOwn);
    // The guild's battle power changes with each member's town, and all members are to see the same value.
    eachStep([](Account& me) {
        const Club* club = clubOf(me);
        if (club && club->battlePower(me.world) != me.get<PowerKnown>().power) sendOwn(me);
    });
}

}  // namespace sample
