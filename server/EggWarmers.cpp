// Members of a guild can warm each other's eggs, so that they hatch sooner.
#include <cstring>
#include <optional>
#include <vector>

#include "server/EggLoft.h"
#include "server/Feature.h"
#include "server/Friends.h"
#include "server/Guild.h"

namespace sample {

namespace {

using Egg = ConsortiaPetEggHelpInfo;

constexpr int64_t SavedByHelper = 600;  // seconds

struct Warmers {  // the real players who have warmed the egg for which a player has last asked for help
    std::vector<int64_t> players;
    auto fields() { return std::tie(players); }
};

int mostHelps(const Egg& egg) { return ofType(eggRules().Helps, egg.type); }

// Whether the player for whom `eggsToHelp` has returned this egg can still help with it.
bool takesHelp(const Egg& egg) { return !egg.helped && egg.helps < mostHelps(egg); }

// Returns the egg of a real player for which he has asked for help.
std::optional<Egg> eggOf(Account& owner) {
    const EggLoft& loft = owner.get<EggLoft>();
    if (!loft.helpAsked || !loft.isHatching()) return std::nullopt;
    return Egg{
        .userId = owner.userId, .slot = loft.ready, .type = loft.nests[loft.ready], .helps = loft.helps};
}

// Returns a made-up egg; only every other simulated player needs help.
std::optional<Egg> eggOfSimulated(World& world, int64_t userId) {
    if (userId % 2) return std::nullopt;
    Egg egg{.userId = userId, .type = uint8_t(1 + userId % EggTypes), .helps = uint8_t(userId % 3)};
    for (Account* player : world.players())
        if (isIn(player->get<EggLoft>().warmed, userId)) ++egg.helps;
    return egg;
}

// Returns the eggs with which the player can help other members of his guild, or has done so.
std::vector<Egg> eggsToHelp(Account& me) {
    std::vector<Egg> eggs;
    const Club* club = clubOf(me);
    if (!club) return eggs;
    for (const ClubMember& member : club->members) {
        Account* owner = member.userId == me.userId ? nullptr : me.world.find(member.userId);
        if (!owner) continue;
        const bool simulated = isSimulated(member.userId);
        std::optional<Egg> egg = simulated ? eggOfSimulated(me.world, member.userId) : eggOf(*owner);
        if (!egg) continue;
        egg->helped = simulated ? isIn(me.get<EggLoft>().warmed, member.userId)
                                : isIn(owner->get<Warmers>().players, me.userId);
        setText(egg->name, owner->get<Profile>().name);
        eggs.push_back(*egg);
    }
    return eggs;
}

void sendEggsToHelp(Account& me) {
    std::vector<Egg> eggs = eggsToHelp(me);
    if (const std::optional<Egg> own = eggOf(me)) eggs.push_back(*own);
    MSG_RESP_PET_EGG_SPEEDHELPINFO m{};
    for (const Egg& egg : eggs) {
        if (m.count == std::size(m.eggs)) {
            me.send(m);
            m.count = 0;
        }
        m.eggs[m.count++] = egg;
    }
    m.last = 1;
    me.send(m);
}

constexpr int64_t Anybody = 0;

// Informs a player that a member of his guild needs help with an egg. `whose` is the member who has just
// asked; at login it is `Anybody`, and the first member who needs help is named.
void callForHelp(Account& me, int64_t whose) {
    for (const Egg& egg : eggsToHelp(me)) {
        if (whose != Anybody && whose != egg.userId) continue;
        if (!takesHelp(egg)) continue;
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
    for (Account* player : me.world.players()) {
        const LanguageScope him(player->language);
        if (player != &me && clubOf(*player) == clubOf(me)) sendEggsToHelp(*player);
    }
}

// Called when another member has helped with the player's egg.
void receiveHelp(Account& me) {
    EggLoft& loft = me.get<EggLoft>();
    ++loft.helps;
    loft.hatches -= ms(SavedByHelper);
    me.send(MSG_RESP_PET_EGG_HELPSPEED{.helps = loft.helps});
    tellNests(me);
    tellOthers(me);
}

void askForHelp(Account& me) {  // message 3418
    EggLoft& loft = me.get<EggLoft>();
    MSG_RESP_PET_EGG_PUBLISH_SPEEDHELP m{};
    m.userId = m.asking = me.userId;
    if (!loft.isHatching() || !clubOf(me))
        m.result = m.NoEggHatches;
    else if (loft.helpAsked)
        m.result = m.AskedAlready;
    me.send(m);
    if (m.result != m.GuildAsked) return;
    loft.helpAsked = 1;
    me.get<Warmers>().players.clear();
    bool hasSimulated = false;
    for (const ClubMember& member : clubOf(me)->members) {
        if (isSimulated(member.userId)) hasSimulated = true;
        if (Account* other = me.world.find(member.userId); other != &me) callForHelp(*other, me.userId);
    }
    // If the guild has simulated members, one of them helps at once.
    if (hasSimulated)
        receiveHelp(me);
    else
        tellNests(me);
}

void helpOthers(Account& me, const MSG_REQUEST_PETEGGSPEEDHELP& request) {  // message 3420
    const int64_t whose = request.member;
    MSG_RESP_PET_EGG_SELFHELPSPEED m{};
    for (const Egg& egg : eggsToHelp(me)) {
        if (whose != EverybodysEggs && whose != egg.userId) continue;
        if (!takesHelp(egg)) continue;
        if (m.count == std::size(m.eggs)) break;
        if (isSimulated(egg.userId)) {
            me.get<EggLoft>().warmed.push_back(egg.userId);
        } else {
            Account& owner = *me.world.find(egg.userId);
            owner.get<Warmers>().players.push_back(me.userId);
            receiveHelp(owner);
        }
        auto& warmed = m.eggs[m.count++];
        warmed.userId = egg.userId;
        warmed.helps = uint8_t(egg.helps + 1);
        warmed.done = warmed.helps >= mostHelps(egg);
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
