// Members of a guild can warm each other's eggs, so that they hatch sooner.
#include <algorithm>

#include "Classes/Data/StaticDB.h"
#include "server/EggLoft.h"
#include "server/Feature.h"
#include "server/Friends.h"
#include "server/Guild.h"

namespace sample {

namespace {

constexpr int64_t Warmth = 600;  // seconds that each helper saves

struct Warmers {  // the real players who have warmed the egg for which a player has last asked for help
    std::vector<int64_t> players;
    auto fields() { return std::tie(players); }
};

bool hasHelped(Account& player, int64_t userId) {
    return std::ranges::count(player.get<EggLoft>().warmed, userId) > 0;
}

std::vector<ConsortiaPetEggHelpInfo> eggsToHelp(Account& me) {
    std::vector<ConsortiaPetEggHelpInfo> eggs;
    const Club* club = clubOf(me);
    if (!club) return eggs;
    for (const ClubMember& member : club->members) {
        Account* friendly = member.userId == me.userId ? nullptr : me.world.find(member.userId);
        if (!friendly) continue;
        // Eggs of simulated players are made up.
        ConsortiaPetEggHelpInfo egg{.userId = member.userId,
                                    .type = uint8_t(1 + member.userId % EggTypes),
                                    .helps = uint8_t(member.userId % 3)};
        if (!isSimulated(member.userId)) {
            const EggLoft& theirs = friendly->get<EggLoft>();
            if (!theirs.helpAsked || !theirs.isHatching()) continue;
            egg.slot = theirs.ready;
            egg.type = theirs.nests[theirs.ready];
            egg.helps = theirs.helps;
            egg.helped = isIn(friendly->get<Warmers>().players, me.userId);
        } else if (member.userId % 2) {
            continue;
        } else {
            for (Account* player : me.world.players()) egg.helps += hasHelped(*player, member.userId);
            egg.helped = hasHelped(me, member.userId);
        }
        setText(egg.name, friendly->get<Profile>().name);
        eggs.push_back(egg);
    }
    return eggs;
}

void sendEggsToHelp(Account& me) {
    const EggLoft& loft = me.get<EggLoft>();
    std::vector<ConsortiaPetEggHelpInfo> eggs = eggsToHelp(me);
    if (loft.helpAsked && loft.isHatching())
        eggs.push_back(
            {.userId = me.userId, .slot = loft.ready, .type = loft.nests[loft.ready], .helps = loft.helps});
    MSG_RESP_PET_EGG_SPEEDHELPINFO m{};
    for (const ConsortiaPetEggHelpInfo& egg : eggs) {
        if (m.count == std::size(m.eggs)) me.send(m), m.count = 0;
        m.eggs[m.count++] = egg;
    }
    m.last = 1;
    me.send(m);
}

constexpr int64_t Anybody = 0;

// Informs a player that a member of his guild needs help with an egg. `whose` is the member who has just
// asked; at login it is `Anybody`, and the first member who needs help is named.
void callForHelp(Account& me, int64_t whose) {
    for (const ConsortiaPetEggHelpInfo& egg : eggsToHelp(me)) {
        if (whose != Anybody && whose != egg.userId) continue;
        if (egg.helped || egg.helps >= eggRules().Helps[size_t(egg.type - 1)]) continue;
        MSG_RESP_PET_EGG_PUBLISH_SPEEDHELP m{};
        m.userId = me.userId;
        m.asking = egg.userId;
        m.slot = egg.slot;
        m.type = egg.type;
        std::memcpy(m.name, egg.name, sizeof m.name);
        return me.send(m);
    }
}

// Sends the other players of the guild how much help each egg has by now.
void tellOthers(Account& me) {
    for (Account* player : me.world.players())
        if (player != &me && clubOf(*player) == clubOf(me)) sendEggsToHelp(*player);
}

void receiveHelp(Account& me) {
    EggLoft& loft = me.get<EggLoft>();
    ++loft.helps;
    loft.hatches -= ms(Warmth);
    me.send(MSG_RESP_PET_EGG_HELPSPEED{{}, loft.helps, {}});
    tellNests(me);
    tellOthers(me);
}

void askForHelp(Account& me) {  // message 3418
    EggLoft& loft = me.get<EggLoft>();
    MSG_RESP_PET_EGG_PUBLISH_SPEEDHELP m{};
    m.userId = m.asking = me.userId;
    m.result = !loft.isHatching() || !clubOf(me) ? m.NoEggHatches
               : loft.helpAsked                  ? m.AskedAlready
                                                 : m.GuildAsked;
    me.send(m);
    if (m.result) return;
    loft.helpAsked = 1;
    me.get<Warmers>().players.clear();
    bool hasSimulated = false;
    for (const ClubMember& member : clubOf(me)->members) {
        hasSimulated |= isSimulated(member.userId);
        if (Account* other = me.world.find(member.userId); other != &me) callForHelp(*other, me.userId);
    }
    // If the guild has simulated members, one of them helps at once.
    if (hasSimulated)
        receiveHelp(me);
    else
        tellNests(me);
}

void helpOthers(Account& me, const MSG_REQUEST_PETEGGSPEEDHELP& request) {
    const int64_t whose = request.member;
    EggLoft& loft = me.get<EggLoft>();
    MSG_RESP_PET_EGG_SELFHELPSPEED m{};
    for (const ConsortiaPetEggHelpInfo& egg : eggsToHelp(me)) {
        const int most = eggRules().Helps[size_t(egg.type - 1)];
        if (egg.helped || egg.helps >= most || (whose != EverybodysEggs && whose != egg.userId)) continue;
        if (m.count == std::size(m.eggs)) break;
        if (!isSimulated(egg.userId)) {
            Account& owner = *me.world.find(egg.userId);
            owner.get<Warmers>().players.push_back(me.userId);
            receiveHelp(owner);
        } else {
            loft.warmed.push_back(egg.userId);
        }
        auto& warmed = m.eggs[m.count++];
        warmed.userId = egg.userId;
        warmed.helps = uint8_t(egg.helps + 1);
        warmed.done = warmed.helps >= most;
    }
    me.send(m);
    if (m.count) tellOthers(me);
}

}  // namespace

void InstallEggWarmers() {
    atLogin([](Account& me) { callForHelp(me, Anybody); });
    on(3418, askForHelp);
    on(helpOthers);
    on(3424, sendEggsToHelp);
}

}  // namespace sample
