// What is told on the event bus (CmdMgr.h), and what comes with it. Whatever else changes says so by a Signal of its
// own class.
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
    OwnPledges = 2008,   // what he has given to his club
    BattlePower = 2009,  // without the amount
    GuildPoints = 2010,
    NewDay = 2100,

    // --- In fights
    HealthBegins = 3000,   // whose (unsigned), the most that he can have
    HealthChanges = 3001,  // whose (unsigned), the most, and what is left
    RageChanges = 3002,    // of the player's own guardian: how much
    GuardianCalls = 3003,

    // --- At the sand table
    TableBossSeen = 3004,  // whether the player goes on to him
    TableBossChanged = 3005,
    TableBossFought = 3006,  // the health that is left, and the most

    StarsAsked = 3007,  // a hero shall have another one; the answer is still to come

    // --- What waits among friends and invitations
    FriendApplications = 3009,
    TeamDungeonInvitations = 3010,
    TeamDefendInvitations = 3011,
    GuildInvitations = 3012,
    Talk = 3013,
    CoopInvitations = 3014,
    Hearts = 3015,

    // --- For whoever measures the game (Classes/Logic/Marketing/Events.cpp), mostly with a text that says more
    PowerRaised = 4000,
    GuideFinished = 4002,
    Purchased = 4003,    // what it cost (float), how many sparks
    SparksSpent = 4004,  // how many (float), and the text
    AchievementReached = 4005,
    BellBuilt = 4006,  // without a text, as the next two
    GuildJoined = 4007,
    SignedUp = 4008,
    BoardTaskDone = 4009,
    AccountMade = 4012,
    HeroesGrown = 4013,

    // --- Likewise, with nothing: first times, in the words of those who measure. Classes/Logic/Tasks/Achievements.cpp
    // and SevenDays.cpp say which goals stand for them
    FirstMilestone = 4014,
    LampOfFour = FirstMilestone,  // the Great Lamp's level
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
