// The events of the event bus (CmdMgr.h), and the values that come with them. Most other changes are reported
// by a Signal of the class that changes.
#pragma once

#include <cstdint>

namespace NC {

enum Event : uint32_t {
    // --- What the player has: the new amount
    Coins = 2001,
    Dew = 2002,
    Sparks = 2003,
    Thanks = 2004,
    BlueInk = 2005,  // unsigned, as the next two
    RedInk = 2006,
    Receipts = 2007,
    OwnPledges = 2008,   // the player's own, not his guild's
    BattlePower = 2009,  // sent without the amount
    GuildPoints = 2010,
    NewDay = 2100,

    // --- In battles
    HealthBegins = 3000,   // id of the unit (unsigned), its full health
    HealthChanges = 3001,  // id of the unit (unsigned), its full health, and what is left
    RageChanges = 3002,    // the new rage of the player's own guardian
    GuardianCalls = 3003,

    // --- At the Sand Table
    TableBossSeen = 3004,  // the notice about a boss was closed; value: whether the player goes to him
    TableBossChanged = 3005,
    TableBossFought = 3006,  // the boss's health that is left, and his full health

    StarRequested = 3007,  // another star for a hero was requested; no answer yet

    // --- Waiting applications, invitations and messages have changed
    FriendApplications = 3009,
    TeamDungeonInvitations = 3010,
    TeamDefendInvitations = 3011,
    GuildInvitations = 3012,
    Talk = 3013,
    CoopInvitations = 3014,
    Hearts = 3015,

    // --- For the analytics services (Classes/Logic/Marketing/Events.cpp), mostly with a text that has
    // details
    PowerRaised = 4000,
    GuideFinished = 4002,
    Purchased = 4003,    // what it cost (float), how many sparks
    SparksSpent = 4004,  // how many (float), and the text
    AchievementReached = 4005,
    BellBuilt = 4006,  // these three are reported without a text
    GuildJoined = 4007,
    SignedUp = 4008,
    BoardTaskDone = 4009,
    AccountMade = 4012,
    HeroesGrown = 4013,

    // --- For the analytics services, without values: milestones of a player. Most are goals in the tables
    // `milestones` of Achievements.cpp and SevenDays.cpp
    FirstMilestone = 4014,
    LampOfFour = FirstMilestone,  // the Great Lamp has level 4
    FirstBell = 4015,
    FirstEggLoft = 4016,
    ThirdPlacePassed = 4017,
    FirstContestGreen = 4018,
    AccountConnected = 4019,
    SecondSoldier = 4020,
    BoardMended = 4021,
    GroundCleared = 4022,
    PetRaised = 4023,
    StarsOfDungeons24 = 4024,
    HeroOfForty = 4025,
    ThreeBoardTasks = 4026,
    HeroesFought = 4027,
    KeepsakesFound = 4028,
    LampOfTwelve = 4029,
    KeysFound = 4030,
    StarsOfDungeons60 = 4031,
    HeroOfFifty = 4032,
    WeekSignedIn = 4033,
};

}  // namespace NC
