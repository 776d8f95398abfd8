// The signs on the map of a town: which of the map's nodes they are, where they stand, and what signposts
// offer.
#pragma once

#include <cstdint>

constexpr uint16_t SignpostSound = 1043;  // for taps on signposts

// The ids of the signs on the map.
enum HillSign {
    AlarmPost = 2,
    TrailSign = 4,
    NoticeBoard = 12,
    MeetingStone = 13,
    FriendshipDial = 14,
    FairTent = 150,
};

// What the notice board shows: the statuses of its node.
enum BoardLook {
    BoardClosed = 0,
    BoardOpen = 1,
    BoardHasReward = 2,
    BoardPauses = 3,
    BoardPlain = 4,  // in the layout editor, which hides the board
};

// The areas of the map with the signs. A tap on an area is a tap on its sign.
enum HillArea {
    AlarmGround = 1,
    NoticeGround = 2,
    MeetingGround = 3,
    TrailGround = 4,
    DialGround = 5,
    FairGround = 6,
};

// What a signpost offers after a tap. Each choice is a figure with this id.
enum HillChoice {
    ChoiceDefence = 30131,
    ChoiceHeroBattle = 30132,
    ChoiceTeamDefence = 1641,
    ChoiceTeamDungeon = 1642,
    ChoiceMoor = 2407,
    ChoiceSandTable = 2408,
};
